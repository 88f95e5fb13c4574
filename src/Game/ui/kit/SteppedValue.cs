using Engine;

/// <summary>A value between two arrows. Its screen decides what it means and how far it goes.</summary>
public sealed class SteppedValue : Component
{
    public required Button less,
        more;
    public required Text value;

    /// <summary>1 for more, -1 for less.</summary>
    public event Action<int>? Stepped;

    /// <summary>
    /// Greys out an arrow that leads nowhere, or both while the screen waits. If there is nothing to choose, both are
    /// hidden.
    /// </summary>
    public void Offer(bool hasLess, bool hasMore, bool isWaiting = false)
    {
        less.Object.IsOn = more.Object.IsOn = hasLess || hasMore;
        less.isPressable = hasLess && !isWaiting;
        more.isPressable = hasMore && !isWaiting;
    }

    /// <summary>Lets a new value slide in.</summary>
    public void Slide(int direction) => EventModeTextChangeTween.Play(value, direction);

    protected override void Created()
    {
        less.Authored += () => Stepped?.Invoke(-1);
        more.Authored += () => Stepped?.Invoke(1);
    }
}
