using Engine;

/// <summary>
/// Members for others to call: they show the entry inside another popup, and name parts of <see cref="stake"/>.
/// </summary>
public sealed partial class DungeonEnterPopupUI
{
    public Text rewardMultipleText => stake.times;

    public Button multiplierArrowLeftButton => stake.less;

    public Button multiplierArrowRightButton => stake.more;

    public Box coverX2 => stake.locked;

    public Text requireX2Text => stake.requireX2Text;

    public Text requireX4Text => stake.requireX4Text;

    /// <summary>Shows the entry inside another popup, which opens and closes it.</summary>
    /// <param name="onFocusStage">Called with the stage that is shown, whenever that changes.</param>
    public void OpenEmbedded(Action<int> onConfirmEnter, Action onRequestClose, Action<StageType, int> onFocusStage)
    {
        _around = new(onRequestClose, onFocusStage);
        Begin(onConfirmEnter);
        Object.IsOn = true;
        Object.Place = int.MaxValue;
        PrepareEmbeddedVisualState();
        RefreshWithMemberships();
    }

    public void NotifyEmbeddedParentOpened()
    {
        if (_around is not null)
            RefreshWithMemberships();
    }

    public void CloseEmbedded(bool confirmedEnter)
    {
        if (!confirmedEnter)
            Stages.ClearSelection(saveImmediately: true);
        _confirmedEnter = false;
        _onConfirmEnter = null;
        _around = null;
        Object.IsOn = false;
    }
}
