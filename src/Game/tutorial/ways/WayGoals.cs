using Engine;

/// <summary>Finds the cell of a goal, and the height at which an arrow can be seen above it.</summary>
static class WayGoals
{
    public static Grid? CellOf(SceneObject target) =>
        target.Get<BlessingAltarController>()?.GuideGrid
        ?? target.Get<GridCover>()?.ThisGrid
        ?? target.Get<GridEntity>()?.ThisGrid;

    /// <summary>The top of the goal's pictures. If that is unlikely, a usual height is assumed.</summary>
    public static float TopOf(SceneObject target, float foot, ExitDirectionGuide guide)
    {
        float top = float.MinValue;
        Measure(target, ref top);
        return top > foot && top <= foot + guide.maxTargetBoundsTopHeight
            ? top
            : foot + Math.Max(0, guide.targetFallbackTopHeight);
    }

    /// <summary>Called in every step of a flight, so it makes no lists.</summary>
    static void Measure(SceneObject part, ref float top)
    {
        for (int i = 0; i < part.Components.Count; i++)
            if (part.Components[i] is Sprite { picture: not null } sprite)
                top = Math.Max(top, sprite.Bounds.Most.Y);
        for (int i = 0; i < part.Children.Count; i++)
            Measure(part.Children[i], ref top);
    }
}
