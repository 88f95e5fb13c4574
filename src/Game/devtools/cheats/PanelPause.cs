using Engine;

/// <summary>Pauses play behind the developer panel, or behind a song that covers the game, until End.</summary>
sealed class PanelPause
{
    readonly object _owner;
    readonly Clock _clock = Game.Current.Clock;
    readonly Input _input = Game.Of<Input>();
    bool _wasPaused,
        _isPutOff;

    /// <param name="hear">Gets all keys, and nobody else does. If it is null, everybody hears them as usual.</param>
    public PanelPause(object owner, Action<Key>? hear)
    {
        _owner = owner;
        _clock.Pause(owner);
        _input.KeyListener = hear;
        GameManager game = GameManager.Instance;
        (_wasPaused, game.onPopupOpen) = (game.onPopupOpen, true);
        game.ActivePlayer?.thisController.OnGameplayPausedExternally();
    }

    /// <summary>Popups have come or gone meanwhile, so at the end they decide whether play goes on.</summary>
    public void PutOff() => _isPutOff = true;

    /// <summary>The scene is gone, and with it whatever had paused play before.</summary>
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
