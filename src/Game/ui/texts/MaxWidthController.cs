using Engine;

/// <summary>Lets a text grow with its words up to a width, and wraps it from there on.</summary>
public sealed class MaxWidthController : Component
{
    public float maxWidth = 400;

    /// <summary>After each change of the text.</summary>
    public void RefreshNow()
    {
        if (Object.Get<Text>() is not { } text || Object.Get<Box>() is not { } box)
            return;
        bool isWide = text.Preferred(float.MaxValue).X >= maxWidth;
        (box.fitWidth, box.size.X) = (!isWide, isWide ? text.Preferred(maxWidth).X : 0);
    }

    protected override void Enabled() => RefreshNow();
}
