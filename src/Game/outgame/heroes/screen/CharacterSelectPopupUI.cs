using Engine;

/// <summary>
/// The heroes at the camp fire. The screen that puts a raid party together asks for a hero here, too
/// (<see cref="OpenForBorderBlockade"/>), and gets exactly one answer: confirmed or cancelled.
/// </summary>
public sealed class CharacterSelectPopupUI : PopupUI
{
    public required CharacterSelectUIController controller;

    /// <summary>The hero with whom the choice for another screen begins. Null while no other screen asks.</summary>
    (PlayerType Type, int Skin)? _asked;
    Action<PlayerType, int>? _confirmed;
    Action? _cancelled;

    public CharacterSelectUIController Controller => controller;

    /// <summary>As <see cref="GoBack"/> does, it first closes what lies over the list.</summary>
    public override Button? WayBackForKeys =>
        controller.training.ascendResultUI is { Object.IsOn: true } risen ? risen.closeButton
        : controller.characterIllustPopup is { Object.IsOn: true } picture ? picture.closeButton
        : controller.views is { View: not HeroView.Heroes } views ? views.backButton
        : base.WayBackForKeys;

    /// <summary>Called once, when the popup is gone.</summary>
    public Action? OnCloseCallback { get; set; }

    public bool IsBorderBlockadeSelectionActive => _asked is not null;

    /// <returns>False when a hero is being chosen already. This request is cancelled then.</returns>
    public bool OpenForBorderBlockade(
        PlayerType initialType,
        int initialSkinIndex,
        Action<PlayerType, int>? onConfirmed,
        Action? onCancelled
    )
    {
        if (IsOpen || IsBorderBlockadeSelectionActive)
        {
            Log.Warning("[BorderBlockade] a hero is being chosen already, so nobody else can ask for one");
            onCancelled?.Invoke();
            return false;
        }
        OpenWith(() =>
        {
            _confirmed = onConfirmed;
            _cancelled = onCancelled;
            _asked = (initialType, Math.Max(0, initialSkinIndex));
        });
        return true;
    }

    public void CloseBorderBlockadeSelection()
    {
        if (IsBorderBlockadeSelectionActive)
            Close();
    }

    public void HandleBorderBlockadeSelectionConfirmed(PlayerType playerType, int skinIndex)
    {
        Action<PlayerType, int>? confirmed = _confirmed;
        _confirmed = null;
        _cancelled = null;
        confirmed?.Invoke(playerType, skinIndex);
    }

    /// <summary>Fills the popup only now, since the cards of the heroes are made when it is switched on.</summary>
    protected override void Shown()
    {
        if (_asked is var (type, skin))
            controller.BeginBorderBlockadeSelection(type, skin, HandleBorderBlockadeSelectionConfirmed);
        else
            controller.Open(GameManager.Instance.currentPlayerType);
    }

    /// <summary>First closes what lies over the list.</summary>
    public override void GoBack()
    {
        if (controller.training.ascendResultUI.Object.IsOn)
            controller.training.ascendResultUI.Close();
        else if (controller.characterIllustPopup.Object.IsOn)
            controller.characterIllustPopup.Close();
        else if (!controller.views.GoBack())
            base.GoBack();
    }

    protected override void Disabled()
    {
        base.Disabled();
        Action? cancelled = _cancelled;
        controller.EndBorderBlockadeSelection();
        _asked = null;
        _confirmed = null;
        _cancelled = null;
        cancelled?.Invoke();
        Action? closed = OnCloseCallback;
        OnCloseCallback = null;
        closed?.Invoke();
    }
}
