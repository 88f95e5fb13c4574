using System.Numerics;

/// <summary>Spreads the pieces that burst out of one thing: side by side, and the later ones further out.</summary>
public static class LootSpread
{
    const float Apart = 0.26f,
        GoldenAngle = 2.3999632f;

    /// <summary>Where a piece lies, seen from the middle. A single piece lies there itself.</summary>
    public static Vector3 Place(int piece, int pieces)
    {
        if (pieces < 2)
            return default;
        (float sin, float cos) = MathF.SinCos(piece * GoldenAngle);
        return new Vector3(cos, sin, 0) * (Apart * MathF.Sqrt(piece + 0.5f));
    }
}
