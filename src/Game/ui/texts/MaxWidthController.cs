using Engine;

/// <summary>Lets a text grow with its words up to a width, and wraps it from there on.</summary>
public sealed class MaxWidthController : Component
{
    public float maxWidth = 400;

    /// <summary>To be called after each change of the text.</summary>
    public void RefreshNow()
    {
        Text text = Object.Need<Text>();
        Box box = Object.Need<Box>();
        bool isWide = text.Preferred(float.MaxValue).X >= maxWidth;
        box.fitWidth = !isWide;
        box.size.X = isWide ? text.Preferred(maxWidth).X : 0;
    }

    protected override void Enabled() => RefreshNow();
}
