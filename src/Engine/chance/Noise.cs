namespace Engine;

/// <summary>
/// Random values that change smoothly: points that are close together have similar ones. For flames, swaying and
/// shaking.
/// </summary>
public static class Noise
{
    /// <summary>Around 0.5, and nearly always between 0 and 1. At whole numbers it is 0.5.</summary>
    public static float At(float x, float y)
    {
        int left = (int)MathF.Floor(x),
            low = (int)MathF.Floor(y);
        float right = x - left,
            up = y - low,
            across = Soft(right);
        float below = float.Lerp(Slope(left, low, right, up), Slope(left + 1, low, right - 1, up), across);
        float above = float.Lerp(
            Slope(left, low + 1, right, up - 1),
            Slope(left + 1, low + 1, right - 1, up - 1),
            across
        );
        return 0.5f + 0.7f * float.Lerp(below, above, Soft(up));
    }

    static float Soft(float part) => part * part * part * (part * (part * 6 - 15) + 10);

    /// <summary>Each corner of the grid has a slope in a random direction of its own.</summary>
    static float Slope(int x, int y, float right, float up)
    {
        uint mixed = unchecked((uint)x * 374761393 + (uint)y * 668265263);
        mixed = unchecked((mixed ^ mixed >> 13) * 1274126177);
        (float sin, float cos) = MathF.SinCos((mixed >> 8) * (MathF.Tau / (1 << 24)));
        return right * cos + up * sin;
    }
}
