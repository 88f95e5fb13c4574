using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The screen before a run for a player who has no map yet (<see cref="CampaignStageSelectionPopupUI"/>): which stage
/// comes next, how far he ever got there, how strong he should be and what it costs. He can raise the stake. The arrows
/// to earlier stages, and what these pay less, are seen only if the map can't be opened (<see cref="GateChoice"/>). The
/// popup itself spends nothing: it stores the choice in the save and calls back. It is a popup of its own, or part of
/// another one (see <see cref="OpenEmbedded"/>).
/// </summary>
public sealed partial class DungeonEnterPopupUI : PopupUI
{
    /// <summary>How far the place slides away, in its own widths.</summary>
    const float SlideWidths = 1.2f;

    public required Text stageNameText,
        surviveFloorText,
        battleScoreText,
        enterCostText,
        ownPower;
    public required Button enterButton,
        stageArrowLeftButton,
        stageArrowRightButton,
        boostButton;

    /// <summary>Says that an old stage pays less, in place of the best floor.</summary>
    public required Box rewardAlertRoot;
    public required Text rewardAlertText;

    public required RunStake stake;

    /// <summary>The world behind the arch.</summary>
    public required Image place;
    public required GateWalk walk;

    /// <summary>One stair for each floor, lit as far as the player ever came.</summary>
    public required Box stairs;
    public required Image flag;
    public required Picture litStair,
        darkStair,
        better,
        worse;
    public required Image compared;
    public required Color enoughPower,
        tooLittlePower,
        lockedPrice;

    /// <summary>Set as long as the popup is open for an entry.</summary>
    Action<int>? _onConfirmEnter;

    /// <summary>The player has entered. Otherwise closing forgets the stage that he chose.</summary>
    bool _confirmedEnter;

    /// <summary>The player has entered and can pay, so closing shows his hero walking in.</summary>
    bool _goesIn;

    /// <summary>The popup of which this one is a part; null when it is one of its own.</summary>
    Surroundings? _around;
    Routine? _membershipSyncRoutine,
        _sliding;
    Image[] _stairs = [];

    /// <summary>The stage that is shown, by its number in <see cref="NormalStages"/>.</summary>
    public int PreviewStageIndex { get; private set; } = -1;

    static NormalStages Stages => StageManager.Instance.NormalStages;

    /// <param name="onConfirmEnter">
    /// Called with the multiplier. The chosen stage stands in the save.
    /// </param>
    public void OpenForDungeonEntry(Action<int> onConfirmEnter)
    {
        if (!IsOpen)
            OpenWith(() => Begin(onConfirmEnter));
    }

    public override void Close()
    {
        if (_around is { } around)
            around.RequestClose();
        else
            base.Close();
    }

    protected override void Created()
    {
        base.Created();
        stageArrowLeftButton.Clicked += () => ShowStage(-1);
        stageArrowRightButton.Clicked += () => ShowStage(1);
        stake.less.Clicked += () => Raise(-1);
        stake.more.Clicked += () => Raise(1);
        enterButton.Clicked += Enter;
        boostButton.Clicked += OpenBoost;
    }

    /// <summary>The hero walks up to the wall, and the panel rises in front of it.</summary>
    protected override void Shown()
    {
        _goesIn = false;
        walk.Come(scaleInDuration, contentFadeInDuration);
        RefreshWithMemberships();
    }

    protected override void Dismissed()
    {
        _membershipSyncRoutine?.Stop();
        if (!_confirmedEnter)
        {
            Stages.ClearSelection(saveImmediately: true);
            PopupCanvasManager.ShowCampHud();
        }
        _confirmedEnter = false;
        _onConfirmEnter = null;
        PopupCanvasManager.Instance.MarkDungeonEnterPopupClosed();
    }

    protected override IEnumerator PlayCloseAnimation()
    {
        if (_goesIn)
            yield return walk.Co_GoIn();
        yield return base.PlayCloseAnimation();
    }

    void Begin(Action<int> onConfirmEnter)
    {
        _onConfirmEnter = onConfirmEnter;
        _confirmedEnter = false;
        Stages.ClearSelection(saveImmediately: false);
        PreviewStageIndex = GateChoice.Next;
        if (GameManager.Instance.ActivePlayer?.Renderer.picture is { } look)
            walk.hero.picture = look;
        Refresh();
    }

    void Refresh()
    {
        int last = GateChoice.Next,
            shown = Math.Clamp(PreviewStageIndex, 0, last);
        PreviewStageIndex = shown;
        CampaignStage stage = CampaignStage.AtGate(shown);
        _around?.Focus(stage.Place, shown);
        stageNameText.WriteBy(() => stage.Title);
        place.picture = PlaceLook.Find(stage.Place)?.onMap;
        ShowBest(stage, isOld: GateChoice.ScaleOf(shown) < 1);
        ShowPower(stage.Power);
        stageArrowLeftButton.Object.IsOn = GateChoice.MayGoBack && shown > 0;
        stageArrowRightButton.Object.IsOn = GateChoice.MayGoBack && shown < last;
        ShowStake();
        boostButton.Object.IsOn = SaveLoadDataManager.Instance.IsHeroPickUpTutorialDone;
    }

    void ShowBest(CampaignStage stage, bool isOld)
    {
        int floor = stage.BestFloor;
        if (_stairs.Length == 0)
        {
            var all = new List<Image>();
            stairs.Object.GetAllInChildren(all);
            _stairs = [.. all];
        }
        for (int i = 0; i < _stairs.Length; i++)
            _stairs[i].picture = i < floor ? litStair : darkStair;
        // On the last stair there is a crown instead of the flag.
        bool isUnderWay = floor > 0 && floor < _stairs.Length;
        flag.Object.IsOn = isUnderWay;
        if (isUnderWay)
            // Asked of the file, since no layout has placed them yet when this is first opened.
            flag.Object.Need<Box>().Shift = PlaceOf(floor - 1) - PlaceOf(0);
        surviveFloorText.Object.IsOn = !isOld;
        rewardAlertRoot.Object.IsOn = isOld;
        surviveFloorText.WriteBy(() => stage.BestFloorLine);
        rewardAlertText.Show("UI_Desc_PrevStageRewardReduced");

        Vector2 PlaceOf(int stair) => _stairs[stair].Object.Need<Box>().at.Offset;
    }

    /// <summary>Warns a player with too little power, who may enter all the same.</summary>
    void ShowPower(int recommended)
    {
        var power = new PowerCheck(recommended);
        battleScoreText.Value = power.Needed;
        ownPower.Value = power.Own ?? "";
        ownPower.color = power.IsTooWeak ? tooLittlePower : enoughPower;
        compared.picture = power.IsTooWeak ? worse : better;
        compared.IsOn = power.Own is not null;
    }

    void ShowStake()
    {
        stake.Show();
        enterCostText.Show("entry.enter", RunEntry.PriceOf(stake.Multiplier));
        enterButton.isPressable = stake.IsUnlocked;
        enterCostText.color = stake.IsUnlocked ? null : lockedPrice;
    }

    /// <summary>
    /// Refreshes once more when the memberships are known, since one of them opens the highest stake.
    /// </summary>
    void RefreshWithMemberships()
    {
        Refresh();
        _membershipSyncRoutine?.Stop();
        // Inside another popup, this one is filled before that is seen.
        _membershipSyncRoutine = Object.IsActive ? Run(Co_Sync()) : null;

        IEnumerator Co_Sync()
        {
            Task known = ShopManager.Instance.Members.Read(force: false);
            yield return Wait.Ended(known);
            Refresh();
        }
    }

    void Raise(int by)
    {
        stake.Raise(by);
        RefreshWithMemberships();
    }

    void ShowStage(int by)
    {
        int next = PreviewStageIndex + by;
        // While the place slides, the arrows are still those of the stage before.
        if (!GateChoice.MayGoBack || next < 0 || next > GateChoice.Next)
            return;
        PreviewStageIndex = next;
        _sliding?.Stop();
        Box road = place.Object.Need<Box>();
        _sliding = Run(PlaceSlide.Co_Change(road, road.Size.X * SlideWidths * by, RefreshWithMemberships));
    }

    void Enter()
    {
        // The membership for the highest stake may have ended since the button was drawn.
        if (!stake.IsUnlocked)
            return;
        int multiplier = stake.Multiplier;
        if (PreviewStageIndex == GateChoice.Next)
            Stages.ClearSelection(saveImmediately: true);
        else
            Stages.TrySelect(PreviewStageIndex, saveImmediately: true);
        GameManager.Instance.SetRunEntryRewardScale(GateChoice.ScaleOf(PreviewStageIndex));
        _goesIn = UserCurrencyManager.Instance.Satiety >= RunEntry.PriceOf(multiplier);
        _confirmedEnter = true;
        Action<int>? enter = _onConfirmEnter;
        if (_around is not null)
        {
            // Called before closing, or the popup around this one would forget the chosen stage.
            enter?.Invoke(multiplier);
            Close();
            return;
        }
        Close();
        enter?.Invoke(multiplier);
    }

    static void OpenBoost()
    {
        Sfx.Play(SfxId.UI_PopupSmallOpen);
        PopupCanvasManager.Instance.OpenBoostPopup();
    }

    sealed record Surroundings(Action RequestClose, Action<StageType, int> Focus);
}
