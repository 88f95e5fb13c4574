using Engine;

/// <summary>
/// A hat reaches into the row behind it. It becomes transparent while it hides a foe, a thing that can be broken, or
/// one that can be picked up.
/// </summary>
public sealed class SeeThroughHat : Component
{
    public float least = 0.3f,
        perSecond = 5;

    Character Wearer => field ??= Object.Need<Character>();
    Figure Body => field ??= Wearer.ChildTransform.Need<Figure>();

    bool HidesAnything
    {
        get
        {
            if (Wearer.ThisGrid is not { } stands)
                return false;
            // Brims and tips are wider than a cell.
            for (int x = stands.x - 1; x <= stands.x + 1; x++)
                if (GridRepository.Instance.GetGridAt(x, stands.y + 1) is { } behind && IsWorthSeeing(behind))
                    return true;
            return false;
        }
    }

    protected override void LateUpdate()
    {
        float change = Clock.Delta * perSecond;
        Body.hatAlpha = Math.Clamp(Body.hatAlpha + (HidesAnything ? -change : change), least, 1);
    }

    static bool IsWorthSeeing(Grid cell)
    {
        if (cell.GridEntity is Enemy or GridFeature { FeatureBreakType: not BreakType.UnBreakable })
            return true;
        for (int i = 0; i < cell.GridCovers.Count; i++)
            if (cell.GridCovers[i] is ItemEntity)
                return true;
        return false;
    }
}
