using Engine;

/// <summary>
/// A hat reaches into the row behind it. Foes who stand there, and things to be broken or used, are seen through it.
/// </summary>
public sealed class SeeThroughHat : Component
{
    public float least = 0.3f,
        perSecond = 5;

    Character Wearer => field ??= Object.Need<Character>();

    bool HidesAnything
    {
        get
        {
            if (Wearer.ThisGrid is not { } stands)
                return false;
            // Brims and tips are wider than a cell.
            for (int x = stands.x - 1; x <= stands.x + 1; x++)
                if (
                    GridRepository.Instance.GetGridAt(x, stands.y + 1)?.GridEntity
                    is Enemy
                        or GridFeature { FeatureBreakType: not BreakType.UnBreakable }
                )
                    return true;
            return false;
        }
    }

    protected override void LateUpdate()
    {
        if (Wearer.Renderer is not Figure body)
            return;
        float change = Clock.Delta * perSecond;
        body.hatAlpha = Math.Clamp(body.hatAlpha + (HidesAnything ? -change : change), least, 1);
    }
}
