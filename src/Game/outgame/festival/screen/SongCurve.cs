/// <summary>Soft at both ends.</summary>
static class SongCurve
{
    public static float Smooth(double part)
    {
        float t = (float)Math.Clamp(part, 0, 1);
        return t * t * (3 - 2 * t);
    }
}
