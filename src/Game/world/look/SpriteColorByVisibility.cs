using Engine;

/// <summary>
/// Darkens a thing by the light that falls on it. It throws no shadow itself and hides nobody. Nothing here has it.
/// </summary>
public sealed class SpriteColorByVisibility : Component
{
    public Color litColor = Color.White;
    public Color shadowColor = new(0, 0, 0);

    /// <summary>The part of the way to the new colour, for each second.</summary>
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
        if (EventModeManager.FullVisibilityActive || WaveModeManager.FullVisibilityActive)
            renderer.tint = litColor.WithAlpha(now.A);
        else
        {
            Color target = Color.Mix(shadowColor, litColor, Game.Drawing.LightAt(Object.Position));
            renderer.tint = Color.Mix(now, target, Math.Clamp(transitionSpeed * Clock.Delta, 0, 1)).WithAlpha(now.A);
        }
    }
}
