/// <summary>An element from which players carry something to another one of its kind.</summary>
public interface ICarryPlace
{
    /// <summary>True for an empty place that is of use only to somebody who carries something.</summary>
    bool IsBare { get; }

    /// <summary>True when nothing can be laid here.</summary>
    bool IsUnusable { get; }

    /// <summary>Shows that keys need a second press to carry something here.</summary>
    void Refuse();
}
