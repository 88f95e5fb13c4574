using Engine;

/// <summary>Play waits behind the developer panel and hears none of its keys. Afterwards it is as it was.</summary>
sealed class PanelPause
{
    readonly object _owner;
    readonly Clock _clock = Game.Current.Clock;
    readonly Input _input = Game.Of<Input>();
    bool _wasPaused,
        _isPutOff;

    /// <param name="hear">Gets all keys. Without it whoever else listens still hears them.</param>
    public PanelPause(object owner, Action<Key>? hear)
    {
        _owner = owner;
        _clock.Pause(owner);
        _input.KeyListener = hear;
        GameManager game = GameManager.Instance;
        (_wasPaused, game.onPopupOpen) = (game.onPopupOpen, true);
        game.ActivePlayer?.thisController.OnGameplayPausedExternally();
    }

    /// <summary>Popups have come or gone meanwhile, and know better whether play waits.</summary>
    public void PutOff() => _isPutOff = true;

    /// <summary>Nothing of what was before is there any more.</summary>
    public void Forget() => _wasPaused = false;

    public void End()
    {
        _clock.Release(_owner);
        _input.KeyListener = null;
        GameManager game = GameManager.Instance;
        game.onPopupOpen = _wasPaused;
        game.ActivePlayer?.thisController.OnGameplayPausedExternally();
        if (_isPutOff)
            UIManager.Instance.RefreshPopupPause();
    }
}
