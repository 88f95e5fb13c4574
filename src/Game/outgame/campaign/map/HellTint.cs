using Engine;

/// <summary>The colour that a picture takes on over a hard stage.</summary>
public sealed class HellTint : Component
{
    public required Color tint;

    Color? _usual;

    /// <param name="part">0 for a normal stage, 1 for a hard one.</param>
    public void Show(float part)
    {
        Image image = Object.Need<Image>();
        Color from = _usual ??= image.tint;
        image.tint = new(
            float.Lerp(from.R, tint.R, part),
            float.Lerp(from.G, tint.G, part),
            float.Lerp(from.B, tint.B, part),
            float.Lerp(from.A, tint.A, part)
        );
    }
}
