using Engine;

/// <summary>Escape holds the game, unless it closes something.</summary>
public sealed class SettingsKey : Component
{
    InputAction? _escape;

    protected override void Created() =>
        _escape = Game.Of<Input>().Add(this, "settings", Key.Escape, Key.ControllerStart);

    protected override void Update()
    {
        // The same press may already have begun to close a popup.
        if (
            _escape is { WasPressed: true }
            && Object.GetInParents<Canvas>() is not { isHidden: true }
            && UIManager.Instance.CurrentOpenPopup is null
            // Escape then only leads from the buttons of the camp back to the hero.
            && !KeyCursor.Instance.HoldsHero
            && !UIManager.Instance.IsTransitioning
            && !UIManager.Instance.IsCoveredByLostConnection
            // Behind a cover, or the result that lies on it, nobody would see them and play would stand still.
            && !TransitionCanvasManager.Instance.IsCovered
            && !PopupCanvasManager.Instance.IsTutorialContentsOpenPopupOpen
        )
            Popups.Open<SettingsPopupUI>();
    }
}
