/*
 * Invokes the wave start event when the player enters while the manager is waiting, and calls the
 * manager's Describe when he leaves. While enabled it listens to StateChanged and picks its
 * picture by CanActivate, the same test that guards the start.
 */
using Engine;

/// <summary>Starts the next wave when the hero steps on it. It glows whenever that is possible.</summary>
public sealed class WaveModePlatform : GridCover
{
    public required Picture activeSprite,
        inactiveSprite;

    /// <summary>
    /// Also false when there is no manager.
    /// </summary>
    public bool CanActivate =>
        WaveModeManager.Instance is { IsActive: true, CurrentState: WaveModeManager.WaveState.Waiting };

    public override void OnCharacterEnter(Character character)
    {
        if (IsActive && character is Player && CanActivate)
            WaveModeManager.Instance.waveStartEvent?.Invoke();
    }

    public override void OnCharacterLeave(Character character)
    {
        if (IsActive && character is Player)
            WaveModeManager.Instance.Describe();
    }

    protected override void Enabled()
    {
        WaveModeManager.Instance.StateChanged += Show;
        // The event only reports later changes, so the present state is drawn here.
        Show();
    }

    protected override void Disabled() => WaveModeManager.Instance.StateChanged -= Show;

    void Show(WaveModeManager.WaveState state) => Show();

    void Show() => Object.NeedInChildren<Sprite>().picture = CanActivate ? activeSprite : inactiveSprite;
}
