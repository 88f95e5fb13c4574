using System.Numerics;
using Engine;
using OutGame.IAP;
using static PassService;

/// <summary>
/// Shows a pass: which rewards can be taken, what comes next and how to get there. It refreshes with each answer about
/// its pass, so after a purchase or a claim it is enough to ask the server again.
/// </summary>
public sealed partial class PassUIBattlePassController : Component
{
    const float ClimbSeconds = 0.4f;

    public required Rows rewardContentRoot;
    public required Faces faces;
    public required Text titleText,
        seasonText,
        subscriptionText,
        progressText,
        reachedText,
        levelText,
        remainingTimeText,
        levelNowText,
        progressBtnCostText,
        purchasePassText;
    public required Box progressSlider,
        progressBar;
    public required Image filling,
        progressCurrencyIcon,
        signSpecial;
    public required WorldMapCharacterImageSet hero;
    public required Button progressBtnRoot,
        purchasePassButton;
    public required PayButton claimAllButton;
    public required Picture signOpen,
        signSold,
        signShut;
    public required TextStyle openStyle,
        soldStyle,
        shutStyle;

    string _currentPassId = "";
    int _openRequestVersion;

    /// <summary>
    /// How many levels were reached when the pass was last shown. With more of them, the marker moves on.
    /// </summary>
    int _reached;

    /// <summary>The step in which the rows are shown. Null once they are there.</summary>
    long? _rowsDue;
    Picture? _points;

    /// <summary>The pass that is shown.</summary>
    public BattlePassDetail? Pass { get; private set; }

    static PassReads Reads => Game.Own<PassReads>();

    EndClock EndClock => field ??= new(remainingTimeText);

    public void Open(string passId, bool openPurchaseConfirmBattlePass)
    {
        _currentPassId = passId;
        Pass = null;
        int request = ++_openRequestVersion;
        hero.Apply(SaveLoadDataManager.Instance.Local.selectedPlayerType);
        Clear();
        _rowsDue = Clock.Step + 2;
        if (TryGetCachedBattlePassDetail(passId, out BattlePassDetail? known))
        {
            faces.Show(ListFace.None);
            rewardContentRoot.Object.IsOn = true;
            Present(known);
            GetBattlePassDetailAsync(passId, forceRefresh: false).Watch("reading a pass");
        }
        else
            faces.Ask(rewardContentRoot, _ => Reads.ReadDetail(passId, forceRefresh: false), Take);
        Object.Need<PassUIBattlePassPopupUI>().Open();
        if (openPurchaseConfirmBattlePass)
            OnPurchasePassClicked();

        void Take(BattlePassDetail? pass)
        {
            if (request != _openRequestVersion)
                return;
            Present(pass!); // Without an answer nothing is taken.
            if (openPurchaseConfirmBattlePass)
                OnPurchasePassClicked();
        }
    }

    /// <summary>Remembers that the player has seen the pass.</summary>
    public void NotifyDetailPresented()
    {
        if (IsActive && Pass?.passId == _currentPassId)
            MarkPassDetailViewed(_currentPassId);
    }

    protected override void Created()
    {
        claimAllButton.WhenPressed(ClaimAll);
        purchasePassButton.Authored += OnPurchasePassClicked;
        progressBtnRoot.Authored += OnProgressBtnClicked;
    }

    protected override void Enabled()
    {
        Reads.Heard += Refresh;
        IAPManager.BattlePassPurchaseSucceeded += ReadAnew;
    }

    protected override void Disabled()
    {
        _openRequestVersion++;
        Reads.Heard -= Refresh;
        IAPManager.BattlePassPurchaseSucceeded -= ReadAnew;
        PopupCanvasManager
            .InstanceOrNone?.FindPopup<PassEnterPopupsPopupUI>()
            ?.Controller.RefreshFromServerThenRedraw();
    }

    protected override void Update()
    {
        if (Pass is not { } pass)
            return;
        // Nothing can be bought any more for a pass that has ended.
        if (EndClock.Look(Clock))
        {
            Present(pass);
            PopupCanvasManager hub = PopupCanvasManager.Instance;
            hub.FindPopup<PurchaseConfirmPopupPassPointUI>()?.Close();
            if (hub.FindPopup<PurchaseConfirmPopupBattlePassUI>() is { IsOpen: true } question)
            {
                question.Close();
                // Whoever is just about to pay for it would get the next season.
                hub.FindPopup<TrialStorePopup>()?.GoBack();
            }
        }
        // The rows follow later, since making them in the step in which the popup opens would be felt.
        if (_rowsDue is not { } due || Clock.Step < due)
            return;
        _rowsDue = null;
        int reached = GetReachedPassLevel(pass);
        ShowRows(pass, reached);
        rewardContentRoot.GoTo(FirstOfInterest(pass, reached));
    }

    /// <summary>Keeps the marker in front of the rows, which are added while the list scrolls.</summary>
    protected override void LateUpdate()
    {
        SceneObject marker = progressBar.Object,
            levels = marker.Parent!; // It lies among them.
        if (levels.Children[^1] != marker)
            marker.Place = int.MaxValue;
    }

    void Refresh(string passId)
    {
        if (passId == _currentPassId && TryGetCachedBattlePassDetail(passId, out BattlePassDetail? pass))
            Present(pass);
    }

    /// <summary>
    /// Reads the pass anew after a purchase, even when the popup that asked for it was closed long ago.
    /// </summary>
    void ReadAnew(string passId)
    {
        if (passId == _currentPassId)
            GetBattlePassDetailAsync(passId, forceRefresh: true).Watch("reading a pass");
    }

    void Clear()
    {
        foreach (
            Text text in (ReadOnlySpan<Text>)
                [titleText, seasonText, subscriptionText, progressText, levelText, levelNowText]
        )
            text.Value = "";
        foreach (
            Component part in (ReadOnlySpan<Component>)[progressSlider, progressBar, remainingTimeText, signSpecial]
        )
            part.Object.IsOn = false;
        claimAllButton.Object.Need<Button>().isPressable = false;
        rewardContentRoot.Show([], static (PassRewardSlot row, BattlePassTierEntry tier) => { });
    }

    void Present(BattlePassDetail pass)
    {
        bool isSame = Pass?.passId == pass.passId;
        Pass = pass;
        int reached = GetReachedPassLevel(pass);
        PassWords.ShowTitle(titleText, pass);
        PassWords.ShowSeason(seasonText, pass);
        EndClock.Show(PassTimes.Read(pass.endDate)?.ToUnixTimeMilliseconds());
        ShowProgress(pass, reached);
        ShowSpecial(pass);
        if (_rowsDue is null)
            ShowRows(pass, reached);
        int at = pass.tiers.FindLastIndex(tier => tier.tier <= reached) + 1;
        MoveMarker(at, isClimbing: isSame && at > _reached);
        _reached = at;
        levelNowText.Value = at > 0 ? $"{PassKind.Of(pass).SignOf(pass, pass.tiers[at - 1].tier)}" : "0";
        claimAllButton.Object.Need<Button>().isPressable = HasClaimablePassReward(pass);
        FixedCanvasManager.InstanceOrNone?.RequestCampPinRefresh(CampPinTarget.Pass);
        NotifyDetailPresented();
    }

    void ShowRows(BattlePassDetail pass, int reached) =>
        rewardContentRoot.Show(pass.tiers, (PassRewardSlot row, BattlePassTierEntry tier) =>
        {
            row.Claimed = ClaimAllByRow;
            row.Setup(pass, tier, reached);
        });

    /// <summary>Presses the button for all, so that one claim can't begin while another is under way.</summary>
    void ClaimAllByRow() => claimAllButton.Press().Watch("claiming a pass");

    /// <summary>
    /// The row to which the list scrolls at first: that of the first waiting reward, or the one where the hero stands.
    /// </summary>
    static int FirstOfInterest(BattlePassDetail pass, int reached)
    {
        int taken = pass.premiumPurchased
            ? Math.Min(pass.freeClaimedLevel, pass.premiumClaimedLevel)
            : pass.freeClaimedLevel;
        return pass.tiers.FindLastIndex(tier => tier.tier <= Math.Min(reached, taken)) + 1;
    }

    void MoveMarker(int storey, bool isClimbing)
    {
        float from = -progressBar.at.Offset.Y;
        float to = rewardContentRoot.padding.Top + storey * rewardContentRoot.RowSize.Y;
        Game.Tweens.Kill(progressBar);
        if (isClimbing)
            Game.Tweens.Run(progressBar, ClimbSeconds, part => Place(from + (to - from) * part)).With(Ease.InOutSine);
        else
            Place(to);

        void Place(float y) => progressBar.at = new(new Vector2(0.5f, 1), new Vector2(0, -y));
    }
}
