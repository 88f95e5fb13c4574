using Engine;

static class SongCurve
{
    /// <summary>Rises softly from 0 to 1 while the part does, and stays there before and after.</summary>
    public static float Smooth(double part) => Ease.Soft.At((float)Math.Clamp(part, 0, 1));
}
