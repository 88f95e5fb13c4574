using System.Numerics;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Brings a camp that was left open up to date when the player returns to it, since he may have played on another
/// device meanwhile. He returns when the window gets the focus, and also with the mouse or a press after a rest: with
/// two devices on one desk, both windows keep their focus.
/// </summary>
sealed class CampFollower(GameCloudSaveAdapter adapter)
{
    const float MessageSeconds = 4;

    static readonly TimeSpan _leastAway = TimeSpan.FromSeconds(3),
        _leastRest = TimeSpan.FromSeconds(20),
        _leastPause = TimeSpan.FromSeconds(20);

    /// <summary>Marked when the server grants this device a change of the <see cref="Belongings"/>.</summary>
    static readonly IReadOnlyList<string> _ownChanges =
    [
        RewardSettlement.WalletBarrierKey("StarGem"),
        RewardSettlement.WalletBarrierKey("CrystalStone"),
        RewardSettlement.EquipmentBarrierKey,
    ];

    /// <summary>When the player was last seen at this device.</summary>
    TimeSpan _seen;

    /// <summary>The server isn't asked again before this time.</summary>
    TimeSpan _next;

    /// <summary>Whether the player was away since the camp was last brought up to date.</summary>
    bool _isDue;
    Task _following = Task.CompletedTask;

    static TimeSpan Now => Game.Current.Clock.SinceStart;

    /// <summary>Only the camp is brought up to date. In a run nothing changes under the player's hands.</summary>
    static bool IsInCamp =>
        GameManager.Instance.CurrentState == GameManager.GameState.Camp
        && GameManager.Instance.ActivePlayer is not null
        && !GameManager.Instance.onTransition;

    /// <summary>
    /// The player's money, his equipment and his name. If one of them has changed on his other device, he is told that
    /// there is news. All else is brought up to date without a word.
    /// </summary>
    static string Belongings
    {
        get
        {
            ServerAuthorityData own = SaveLoadDataManager.Instance.Server;
            IEnumerable<string?> pieces = own
                .equipment.Select(static piece => piece.instanceId)
                .Order(StringComparer.Ordinal);
            string? name = UserProfileService.Instance.Current?.displayName;
            return $"{own.starGem} {own.crystalStones} {string.Join(' ', pieces)} {name}";
        }
    }

    /// <summary>Whether the server may be asked now. The server inside the game knows of no other device.</summary>
    bool CanFollow =>
        Now >= _next
        && _following.IsCompleted
        && BackendEndpoints.IsElsewhere
        && IsInCamp
        && AuthManager.Instance.IsServerSessionReady;

    public void Begin()
    {
        Input input = Game.Of<Input>();
        input.PointerDown += Touch;
        // The mouse moves before the first click, which would otherwise fall on yesterday's camp.
        input.PointerMoved += Touch;
        input.KeyPressed += Press;
        Application application = Game.Current.Application;
        application.FocusLost += Leave;
        application.Paused += Leave;
        application.FocusGained += Return;
        application.Resumed += Return;
    }

    public void End()
    {
        Input input = Game.Of<Input>();
        input.PointerDown -= Touch;
        input.PointerMoved -= Touch;
        input.KeyPressed -= Press;
        Application application = Game.Current.Application;
        application.FocusLost -= Leave;
        application.Paused -= Leave;
        application.FocusGained -= Return;
        application.Resumed -= Return;
    }

    /// <summary>
    /// The mouse moves over a window before the window gets the focus. So one without focus is a window that the player
    /// had left.
    /// </summary>
    void Touch(int pointer, Vector2 place) => ComeBack(Game.Current.Application.HasFocus ? _leastRest : _leastAway);

    void Press(Key key) => ComeBack(_leastRest);

    void Leave() => _seen = Now;

    void Return() => ComeBack(_leastAway);

    /// <param name="least">The player counts as back if he wasn't seen for this long.</param>
    void ComeBack(TimeSpan least)
    {
        bool wasAway = Now - _seen >= least;
        _seen = Now;
        // The run may have been taken up on another device. Then the server refuses this copy, and the player is told.
        if (wasAway && GameManager.Instance.CurrentState == GameManager.GameState.InRun)
            SaveLoadDataManager.Instance.Copies.Want();
        // Remembered, since it may be too soon to ask the server again.
        _isDue |= wasAway;
        if (!_isDue || !CanFollow)
            return;
        _isDue = false;
        _next = Now + _leastPause;
        _following = Follow();
        _following.Watch("following another device");
    }

    async Task Follow()
    {
        // The server first hears of what was done here, or its answers would lack that.
        await DurableOutboundQueue.TryFlushAsync(AuthRuntimeContext.Uid);
        // The name is compared below, and may not be known yet.
        await UserProfileService.Instance.TryGetMineAsync();
        if (!IsInCamp)
        {
            // The next camp is brought up to date instead.
            _isDue = true;
            return;
        }
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        string before = Belongings;
        bool hadNews = save.HasPendingCollectionInventoryPin();
        RewardSettlement.ReadTicket asked = RewardSettlement.CaptureReadTicket();
        // Before the rest is read, since a camp that is built anew takes the longest. Not while the player is asked
        // about his old run, or while another save is on its way.
        if (!save.Continues.IsNormalWaiting && !adapter.IsExchanging)
            adapter.PullAgain();
        await Task.WhenAll(
            RewardSettlement.Reread(
                RewardSettlement.ReplayRecoveryDomains | RewardSettlement.Domain.Stone | RewardSettlement.Domain.Satiety
            ),
            ReadEquipment(),
            UserProfileService.Instance.TryGetMineAsync(forceRefresh: true),
            ReadShop()
        );
        // What he buys or wins here in these seconds is no news from elsewhere, and its mark must stay.
        bool isUntouched = !_ownChanges.Any(change => RewardSettlement.IsProtectedFromRead(change, asked));
        // Reading everything anew marks all of it as new, but the player has seen it where he won it.
        if (!hadNews && isUntouched)
            save.ClearPendingCollectionInventoryPin();
        AccountScopedCacheCoordinator.ForgetAnswers();
        if (IsInCamp && isUntouched && Belongings != before)
            PopupCanvasManager.Instance.ShowSystemMessage("save.followed", MessageSeconds);

        async Task ReadEquipment()
        {
            if (await EquipmentService.GetEquipmentAsync(forceRefresh: true) is { } now)
                EquipmentManager.Instance.ApplyServerList(now);
            else
                _isDue = true; // The line is down, so nothing else was heard either.
        }
    }

    static Task ReadShop() =>
        Task.WhenAll(
            ShopManager.Instance.Box.Read(),
            ShopManager.Instance.Gems.Read(),
            ShopManager.Instance.SyncMembershipFromCloudAsync(force: true),
            ShopManager.Instance.RefreshPackagePurchaseAvailabilityAsync(forceNewRequest: true)
        );
}
