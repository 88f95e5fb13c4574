using System.Numerics;
using Engine;

/// <summary>
/// Asks a question with two answers. The callbacks are called at once, while the popup is still closing.
/// </summary>
public abstract class ConfirmPopupUI : PopupUI
{
    public Text? titleText,
        descriptionText;
    public required Button confirmButton,
        cancelButton;
    public Text? sweepTicketCostText,
        sweepTicketOwnedCountText;

    Action? _onConfirm,
        _onCancel;

    /// <summary>Where the answer "yes" costs something, keys are offered the other one.</summary>
    public override Button? WayBackForKeys => cancelButton;

    /// <summary>Raised for each answer, before the callback of the caller who has asked.</summary>
    public event Action? onConfirmed,
        onCanceled;

    /// <param name="titleTable">Neither table changes anything: all texts lie in one catalog.</param>
    public void Open(
        string titleTable,
        string titleEntry,
        string descTable,
        string descEntry,
        Action onConfirm,
        Action? onCancel
    )
    {
        SetTitle(titleTable, titleEntry);
        SetDescription(descTable, descEntry);
        Open(onConfirm, onCancel);
    }

    public void Open(Action? onConfirm, Action? onCancel) =>
        OpenWith(() => (_onConfirm, _onCancel) = (onConfirm, onCancel));

    /// <param name="table">Changes nothing: all texts lie in one catalog.</param>
    public void SetTitle(string table, string entry) => titleText?.Show(entry);

    /// <inheritdoc cref="SetTitle"/>
    public void SetDescription(string table, string entry, params object[] arguments) =>
        descriptionText?.Show(entry, arguments);

    /// <param name="write">Called anew whenever the language changes.</param>
    public void SetDescription(Func<string> write) => descriptionText?.WriteBy(write);

    /// <summary>Shows two texts below each other, and below them a line that the caller has written.</summary>
    /// <param name="table">Changes nothing: all texts lie in one catalog.</param>
    public void SetComposedDescription(string table, string primaryEntry, string secondaryEntry, string? trailingLine)
    {
        string last = string.IsNullOrWhiteSpace(trailingLine) ? "" : "\n" + trailingLine;
        SetDescription(() => $"{Game.Of<Texts>().Get(primaryEntry)}\n{Game.Of<Texts>().Get(secondaryEntry)}{last}");
    }

    public void SetSweepTicketDisplay(int cost, int ownedCount)
    {
        if (sweepTicketCostText is not null)
            sweepTicketCostText.Value = $"-{Math.Max(0, cost)}";
        sweepTicketOwnedCountText?.Show("UI_OwnedQuantity", Math.Max(0, ownedCount));
    }

    /// <inheritdoc cref="SetTitle"/>
    public void SetConfirmButtonLabel(string table, string entry) =>
        confirmButton.Object.GetInChildren<Text>(alsoInactive: true)?.Show(entry);

    /// <summary>Shows a title that is no key of a text.</summary>
    public void SetTitleRaw(string text)
    {
        if (titleText is not null)
            titleText.Value = text;
    }

    public void SetDescriptionRaw(string text)
    {
        if (descriptionText is not null)
            descriptionText.Value = text;
    }

    /// <summary>The popup lies under that parent from when it closes.</summary>
    public void BindHomeParentForClose(SceneObject? homeParent) => Home = homeParent;

    public override void GoBack() => Cancel();

    /// <summary>However the player leaves the question, its caller hears of it.</summary>
    public override void TapBeside(Vector2 point) => GoBack();

    protected override void Created()
    {
        base.Created();
        confirmButton.Authored += Confirm;
        cancelButton.Authored += Cancel;
    }

    protected override void Dismissed() => _onConfirm = _onCancel = null;

    void Confirm() => Answer(_onConfirm, onConfirmed);

    void Cancel() => Answer(_onCancel, onCanceled);

    void Answer(Action? told, Action? own)
    {
        // Forgotten first, so that a second tap calls nothing.
        _onConfirm = _onCancel = null;
        Close();
        own?.Invoke();
        told?.Invoke();
    }
}
