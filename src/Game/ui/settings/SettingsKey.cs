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
            && UIManager.Instance
                is { CurrentOpenPopup: null, IsTransitioning: false, IsCoveredByLostConnection: false }
            // Behind a cover, or the result that lies on it, nobody would see them and play would stand still.
            && TransitionCanvasManager.InstanceOrNone is not { IsCovered: true }
            && PopupCanvasManager.InstanceOrNone is not { IsTutorialContentsOpenPopupOpen: true }
        )
            Popups.Open<SettingsPopupUI>();
    }
}
