using Engine;

/// <summary>A wheel that takes the place of a button's label when the server needs longer than a moment.</summary>
public sealed class WaitingWheel
{
    const float Scale = 0.5f;

    SceneObject? _wheel;

    /// <param name="since">When the wait began, in real time; infinite when nobody waits.</param>
    public void Show(double since, SceneObject button, Box label)
    {
        bool turns = Game.Current.Clock.IsRealOver(since + SlowWait.UsualSeconds);
        if (turns == (_wheel is { IsOn: true }))
            return;
        if (_wheel is null)
        {
            _wheel = Game.Of<Content>().Get<Template>("wheel").Copy(button);
            _wheel.LocalScale = new(Scale);
        }
        _wheel.IsOn = turns;
        label.Object.IsOn = !turns;
    }
}
