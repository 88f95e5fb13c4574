using System.Numerics;
using Engine;

/// <summary>A dark sheet with a burning edge that is drawn across the screen, and away again on the other side.</summary>
public sealed class ScrollCover : CoverImage
{
    const int Pieces = 40;
    const float Wave = 90;

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        if (Offset <= 0) return;
        // Coming, its right edge leads; leaving, its left edge follows.
        float wide = area.Size.X + 2 * Wave, edge = area.Least.X - Wave + wide * (Flip ? 1 - Offset : Offset), reach = Flip ? 2 * wide : -2 * wide;
        Color dark = tint.WithAlpha(tint.A * alpha);
        float high = area.Size.Y / Pieces;
        for (int i = 0; i < Pieces; i++) FillBeside(into, place, EdgeAt(i), EdgeAt(i + 1), reach, dark);
        // The life lies on the sheet and moves with it.
        Area sheet = area with { Least = area.Least + new Vector2((Flip ? 1 : -1) * (1 - Offset) * wide, 0) };
        DrawLife(into, sheet, place, alpha * Math.Clamp(Offset * 2.4f - 1.2f, 0, 1));
        if (Offset < 1)
            for (int i = 0; i < Pieces; i++) Ember(into, place, EdgeAt(i), EdgeAt(i + 1), alpha);

        Vector2 EdgeAt(int piece)
        {
            float time = (float)(Clock.RealTime % 3600);
            return new(edge + Wave * 1.3f * (Noise.At(piece * 0.23f, time * 1.6f) - 0.5f) + 22 * (Noise.At(piece * 0.9f, time * 5) - 0.5f), Low + piece * high);
        }
    }

    float Low => Object.Get<Box>()?.Area.Least.Y ?? 0;
}
