namespace Engine;

/// <summary>
/// Anything that lives in the tree. Objects of the pool live several times, so each life has its number.
/// </summary>
public interface ILiving
{
    bool IsAlive { get; }
    int Life { get; }
}

/// <summary>
/// Remembers one life of an object beyond a call: <see cref="Now"/> is null once that life has ended.
/// </summary>
public readonly struct Ref<T>(T? target) : IEquatable<Ref<T>>
    where T : class, ILiving
{
    readonly int _life = target?.Life ?? 0;

    public T? Now => target is { IsAlive: true } living && living.Life == _life ? living : null;

    public static implicit operator Ref<T>(T? target) => new(target);

    public bool Equals(Ref<T> other) => other.Meant == Meant && other._life == _life;

    public override bool Equals(object? other) => other is Ref<T> reference && Equals(reference);

    public override int GetHashCode() => HashCode.Combine(target, _life);

    T? Meant => target;
}
