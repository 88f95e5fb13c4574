using System.Collections;
using Engine;

/// <summary>
/// The heroes at the camp fire. Whoever puts a party together asks here, too, and gets exactly one yes or no.
/// </summary>
public sealed class CharacterSelectPopupUI : PopupUI
{
    public required CharacterSelectUIController controller;

    bool _isRequested,
        _isPicking;
    PlayerType _initialType;
    int _initialSkin;
    Action<PlayerType, int>? _confirmed;
    Action? _cancelled;

    public CharacterSelectUIController Controller => controller;

    /// <summary>Called once, when the popup is gone.</summary>
    public Action? OnCloseCallback { get; set; }

    public bool IsBorderBlockadeSelectionActive => _isRequested || _isPicking;

    /// <returns>False, and the answer is no, while somebody chooses already.</returns>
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
        _confirmed = onConfirmed;
        _cancelled = onCancelled;
        _initialType = initialType;
        _initialSkin = Math.Max(0, initialSkinIndex);
        _isRequested = true;
        Open();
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

    /// <summary>Filled only here, since the cards of the heroes are made when it is switched on.</summary>
    public override IEnumerator OpenSequence()
    {
        if (_isRequested)
        {
            _isRequested = false;
            _isPicking = true;
            controller.BeginBorderBlockadeSelection(_initialType, _initialSkin, HandleBorderBlockadeSelectionConfirmed);
        }
        else
            controller.Open(GameManager.Instance.currentPlayerType);
        return base.OpenSequence();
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
        _isRequested = false;
        _isPicking = false;
        _confirmed = null;
        _cancelled = null;
        cancelled?.Invoke();
        Action? closed = OnCloseCallback;
        OnCloseCallback = null;
        closed?.Invoke();
    }
}
