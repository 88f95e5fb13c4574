using Engine;

/// <summary>A thing that reaches over the cell behind it becomes transparent while somebody stands there.</summary>
public sealed class SeeThroughThing : Component
{
    public float least = 0.65f,
        perSecond = 5;

    GridFeature Thing => field ??= Object.Need<GridFeature>();
    Sprite Body => field ??= Object.NeedInChildren<Sprite>();

    bool HidesSomebody =>
        Thing.ThisGrid is { } stands && GridRepository.Instance.GetUpperGrid(stands)?.GridEntity is Character;

    protected override void LateUpdate()
    {
        float change = Clock.Delta * perSecond;
        Body.dye = Body.dye.WithAlpha(Math.Clamp(Body.dye.A + (HidesSomebody ? -change : change), least, 1));
    }
}
