#pragma once

#include <concepts>
#include <cstddef>
#include <utility>

namespace engine {

/// Something that several owners keep alive together. An object starts with one reference, which the `Ref`
/// that `makeRef` returns takes over; the last owner to let go destroys it. Used on the main thread only.
class RefCounted {
public:
	RefCounted(const RefCounted&) = delete;
	RefCounted& operator=(const RefCounted&) = delete;

	void retain() const { ++references_; }
	void release() const {
		if (--references_ == 0)
			delete this;
	}
	int referenceCount() const { return references_; }

protected:
	RefCounted() = default;
	virtual ~RefCounted() = default;

private:
	mutable int references_ = 1;
};

/// Holds one reference to a `RefCounted` object, or none. A raw pointer turns into a `Ref` by taking a
/// reference of its own, so a raw pointer only ever looks.
template <typename T>
class Ref {
public:
	Ref() = default;
	Ref(std::nullptr_t) {}
	Ref(T* object) : object_(object) {
		if (object_)
			object_->retain();
	}
	Ref(const Ref& other) : Ref(other.object_) {}
	Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
	template <std::derived_from<T> U>
	Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
	template <std::derived_from<T> U>
	Ref(Ref<U>&& other) noexcept : object_(other.detach()) {}
	~Ref() {
		if (object_)
			object_->release();
	}

	Ref& operator=(Ref other) noexcept {
		std::swap(object_, other.object_);
		return *this;
	}

	T* get() const { return object_; }
	T* operator->() const { return object_; }
	T& operator*() const { return *object_; }
	explicit operator bool() const { return object_ != nullptr; }

	/// Takes over the reference that `object` already carries.
	static Ref adopt(T* object) {
		Ref ref;
		ref.object_ = object;
		return ref;
	}
	/// Hands the reference to the caller, who releases it.
	T* detach() { return std::exchange(object_, nullptr); }

	friend bool operator==(const Ref& a, const Ref& b) { return a.object_ == b.object_; }
	friend bool operator==(const Ref& a, const T* b) { return a.object_ == b; }

private:
	T* object_ = nullptr;
};

template <typename T, typename... Arguments>
Ref<T> makeRef(Arguments&&... arguments) {
	return Ref<T>::adopt(new T(std::forward<Arguments>(arguments)...));
}

} // namespace engine
