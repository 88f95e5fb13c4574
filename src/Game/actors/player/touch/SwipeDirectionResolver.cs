using System.Numerics;

public static class SwipeDirectionResolver
{
    /// <summary>The direction of a swipe; false for one that is too short. An even diagonal goes up or down.</summary>
    public static bool TryResolve(Vector2 delta, float thresholdPixels, out Direction direction)
    {
        direction = Direction.Common;
        if (thresholdPixels <= 0 || delta.Length() < thresholdPixels)
            return false;
        direction = DirUtil.ConvertInputToDirection(delta);
        return true;
    }
}
