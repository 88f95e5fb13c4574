using Engine;

/// <summary>Opens the settings by Escape, which also pauses the game.</summary>
public sealed class SettingsKey : Component
{
    InputAction _escape = null!; // Made when it is created.

    protected override void Created() =>
        _escape = Game.Of<Input>().Add(this, "settings", Key.Escape, Key.ControllerStart);

    protected override void Update()
    {
        if (_escape.WasPressed && !WouldBeHidden && !IsForSomethingElse)
            Popups.Open<SettingsPopupUI>();
    }

    /// <summary>
    /// Whether something would hide the settings. The player would only notice that the game stands still.
    /// </summary>
    bool WouldBeHidden =>
        Object.GetInParents<Canvas>() is { isHidden: true }
        || UIManager.Instance.IsCoveredByLostConnection
        || TransitionCanvasManager.Instance.IsCovered;

    /// <summary>
    /// Whether the same press closes a popup, or leads from the buttons of the camp back to the hero.
    /// </summary>
    static bool IsForSomethingElse =>
        UIManager.Instance.CurrentOpenPopup is not null
        || UIManager.Instance.IsTransitioning
        || KeyCursor.Instance.HoldsHero
        || PopupCanvasManager.Instance.IsTutorialContentsOpenPopupOpen;
}
