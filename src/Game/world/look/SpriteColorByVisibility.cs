using Engine;

/// <summary>
/// Darkens a thing where little light falls on it. The thing throws no shadow, and nobody can hide behind it. Nothing
/// in this game uses it.
/// </summary>
public sealed class SpriteColorByVisibility : Component
{
    public Color litColor = Color.White;
    public Color shadowColor = new(0, 0, 0);

    /// <summary>How much of the way to the new colour it goes in a second.</summary>
    public float transitionSpeed = 5;

    Drawn? _renderer;

    protected override void Started()
    {
        if (Object.Get<SightBlocker>() is { } blocker)
            blocker.IsOn = false;
    }

    protected override void Update()
    {
        if ((_renderer ??= Object.Get<Drawn>()) is not { IsAlive: true } renderer)
            return;
        Color now = renderer.tint;
        if (EventModeManager.FullVisibilityActive)
            renderer.tint = litColor.WithAlpha(now.A);
        else
        {
            Color target = Color.Mix(shadowColor, litColor, Game.Drawing.LightAt(Object.Position));
            renderer.tint = Color.Mix(now, target, Math.Clamp(transitionSpeed * Clock.Delta, 0, 1)).WithAlpha(now.A);
        }
    }
}
