using Engine;

/// <summary>
/// One way to eat: the food, what it gives, how much is left of it, and its button. The wheel lies over that while the
/// server thinks.
/// </summary>
public sealed class RefillFood : Component
{
    const float Dark = 0.4f,
        WheelAfterSeconds = 0.35f,
        WheelScale = 0.5f;

    public required Image food;
    public required Text gain,
        left;
    public required Button take;

    double _waitsSince = double.PositiveInfinity;
    SceneObject? _wheel;

    public bool IsThere
    {
        set => food.tint = food.tint.WithAlpha(value ? 1 : Dark);
    }
    public bool IsWaiting
    {
        set => _waitsSince = value ? Clock.RealTime : double.PositiveInfinity;
    }

    protected override void LateUpdate()
    {
        bool turns = Clock.IsRealOver(_waitsSince + WheelAfterSeconds);
        if (turns == _wheel is { IsOn: true })
            return;
        if (_wheel is null)
        {
            _wheel = Game.Of<Content>().Get<Template>("wheel").Copy(take.Object);
            _wheel.LocalScale = new(WheelScale);
        }
        _wheel.IsOn = turns;
        if (take.Object.GetInChildren<Text>(alsoInactive: true) is { } label)
            label.Object.IsOn = !turns;
    }
}
