namespace Engine;

public static class Numbers
{
    /// <summary>Equal but for what calculating with single precision loses.</summary>
    public static bool AreClose(float a, float b) => MathF.Abs(b - a) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);
}
