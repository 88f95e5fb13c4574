using Engine;

/// <summary>Starts the next wave under the hero's feet. It glows while it can.</summary>
public sealed class WaveModePlatform : GridCover
{
    public Picture? activeSprite,
        inactiveSprite;

    WaveModeManager? _manager;

    public bool CanActivate => _manager is { IsActive: true, CurrentState: WaveModeManager.WaveState.Waiting };

    public override void OnCharacterEnter(Character character)
    {
        if (IsActive && character is Player && CanActivate)
            _manager?.waveStartEvent?.Invoke();
    }

    public override void OnCharacterLeave(Character character) { }

    protected override void Enabled()
    {
        _manager = WaveModeManager.Instance;
        if (_manager is not null)
            _manager.StateChanged += Show;
        Show();
    }

    protected override void Disabled()
    {
        if (_manager is not null)
            _manager.StateChanged -= Show;
        _manager = null;
    }

    void Show(WaveModeManager.WaveState state) => Show();

    void Show()
    {
        if (thisRenderer is { IsAlive: true } sprite && (CanActivate ? activeSprite : inactiveSprite) is { } picture)
            sprite.picture = picture;
    }
}
