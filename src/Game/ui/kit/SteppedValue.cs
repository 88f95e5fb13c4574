using Engine;

/// <summary>A value between two arrows. What it means and how far it goes, its screen knows.</summary>
public sealed class SteppedValue : Component
{
    public required Button less,
        more;
    public required Text value;

    /// <summary>1 for more, -1 for less.</summary>
    public event Action<int>? Stepped;

    /// <summary>
    /// An arrow that leads nowhere is grey, as both are while the screen waits. With nothing to choose there are none.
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
