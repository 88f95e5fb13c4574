using Engine;

/// <summary>Where a goal is, and how high one must fly to be seen over it.</summary>
static class WayGoals
{
    public static Grid? CellOf(SceneObject target) =>
        target.Get<BlessingAltarController>()?.GuideGrid
        ?? target.Get<GridCover>()?.ThisGrid
        ?? target.Get<GridEntity>()?.ThisGrid;

    /// <summary>The top of its drawings, unless they say something unlikely.</summary>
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
