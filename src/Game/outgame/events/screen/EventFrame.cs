using Engine;

/// <summary>
/// Makes the frame of an event's page as high as what the event gives today. Then it grows as far as the scene leaves
/// room, which lies above it, or beside it in a wide window.
/// </summary>
public sealed class EventFrame : Component
{
    const float MostScale = 1.25f,
        MostHeight = 1100,
        MostScaleBeside = 1.75f,
        MostHeightBeside = 1620;

    /// <summary>Holds the gifts and the gauges.</summary>
    public required Box today;

    protected override void Enabled() => Fit();

    protected override void LateUpdate() => Fit();

    void Fit()
    {
        Box frame = Object.Need<Box>();
        WhenWide beside = Object.Need<WhenWide>();
        float height = today.fill.Top + today.Preferred(frame.size.X).Y + today.fill.Bottom;
        beside.scale = Math.Min(MostScaleBeside, MostHeightBeside / height);
        beside.Follow();
        frame.size.Y = height;
        Object.LocalScale = new(beside.IsWideNow ? beside.scale : Math.Min(MostScale, MostHeight / height));
    }
}
