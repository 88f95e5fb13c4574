using System.Collections;
using System.Numerics;
using Audio.SFX;
using Engine;

/// <summary>
/// The canvas that the popups of a scene lie on, with what is told in front of them. <see cref="Popups"/> opens them; what else
/// others call leads to the parts below.
/// </summary>
public sealed partial class PopupCanvasManager : Singleton<PopupCanvasManager>
{
    /// <summary>All popups lie in it.</summary>
    public required Box safeAreaGroup;

    public required LoadingWheel loading;
    public required SystemMessages messages;
    public required InfoBanners banners;
    public required ReceivedRewards rewards;
    public required ConnectionNotices connection;
    public required BlessingInfoVisController blessingInfoVisController;
    public required ShopPopupController shopPopupController;

    readonly Dictionary<Type, PopupUI> _popups = [];

    public BlessBingoPopupController blessBingoPopupController =>
        GetPopup<BlessBingoPopup>().Object.Get<BlessBingoPopupController>() ?? throw new InvalidOperationException("The board has nobody who leads it.");

    public BlessInventoryController blessInventoryController =>
        GetPopup<BlessInventoryPopup>().Object.Get<BlessInventoryController>() ?? throw new InvalidOperationException("The inventory has nobody who leads it.");

    /// <summary>Null as long as no karma level was reached.</summary>
    public KarmaSelectUI? karmaSelectPopup => FindPopup<KarmaSelectUI>();

    public SystemMessageUI systemMessageUI => messages.systemMessageUI;
    /// <summary>Also while an answer is on its way.</summary>
    public bool IsRevivalOffered => FindPopup<ResurrectPopupUI>()?.Object.Get<ResurrectPopupController>() is { IsUnderWay: true };

    public SceneObject GetSafeAreaGroupTransform() => safeAreaGroup.Object;
    public Routine RunLoadingTask(IEnumerator task) => loading.ShowDuring(task);
    public void ShowSystemMessage(string message, float? displaySeconds = null, bool waitForClick = false, Action? onComplete = null) => messages.Show(message, displaySeconds, waitForClick, onComplete);
    public void ShowSystemMessageType2(string message, float? displaySeconds = null, bool waitForClick = false, Action? onComplete = null) => messages.ShowType2(message, displaySeconds, waitForClick, onComplete);
    public void ShowKarmaInfoMessage(float displaySeconds) => banners.karmaInfoPopup.Show(displaySeconds);
    public void ShowBlessingUnlockedBanner(Picture? blessingIcon, string unlockInfoKey, float displaySeconds, params object[] formatArgs) => banners.blessingUnlockBanner.Show(blessingIcon, unlockInfoKey, displaySeconds, formatArgs);
    public void ShowBossIntroUI(bool show) => banners.ShowBossIntro(show);
    public void ShowInternetDisconnectAndRestart(string? reason) => connection.ShowDisconnectAndRestart(reason);
    public void OpenRewardPopup(IReadOnlyList<RewardPopup.RewardItemData>? received) => rewards.Show(received);

    public void OpenResurrectPopup() => GetPopup<ResurrectPopupUI>().Object.Get<ResurrectPopupController>()?.Open();

    /// <summary>Each page ends with the way past the cards.</summary>
    /// <param name="onComplete">Once it has closed, or at once when nothing can be opened.</param>
    public void OpenKarmaSelectPopup(Action? onComplete, IEnumerable<KarmaChoiceUIController.KarmaChoiceData>? initialChoices,
        Action<Action<List<KarmaChoiceUIController.KarmaChoiceData>>>? rerollProvider, Action<KarmaChoiceUIController.KarmaChoiceData>? onChoiceConfirmed, int? level = null)
    {
        if (UIManager.Instance is not { } stack)
        {
            onComplete?.Invoke();
            return;
        }
        KarmaSelectUI popup = GetPopup<KarmaSelectUI>();
        popup.Prepare(onComplete, KarmaManager.BuildKarmaChoicesWithSkip(initialChoices),
            rerollProvider is null ? null : deliver => rerollProvider(next => deliver(KarmaManager.BuildKarmaChoicesWithSkip(next))), onChoiceConfirmed, level);
        Sfx.PlayUI(SfxId.UI_KarmaLevelUpOpen);
        stack.OpenPopup(popup);
    }

    /// <summary>There is no shop yet that could sell any.</summary>
    public void OpenShopWithCurrencyTab() => ShowSystemMessage("popup.no_gems", 2);

    // What the people of the camp have to show. None of it is there yet.
    public void OpenAstraPopup() { }
    public void OpenStoneUI() { }
    public void OpenQuestPopup() { }
    public void OpenCharacterSelectPopup() { }
    public void OpenDimensionSummonPopup(DimensionBannerData banner) { }

    public void OpenBlessRearrange()
    {
        if (GameManager.Instance?.GetCharacterByIndex(0) is { } hero) GetPopup<BlessRearrangePopup>().Object.Get<BlessRearrangeController>()?.Open(hero);
    }

    /// <summary>Not of one that karma still hides.</summary>
    public void ShowBlessInfoPopup(BlessInstance bless, Vector2 screenPosition)
    {
        if (bless.HiddenUntilPlacement) return;
        Sfx.Play(SfxId.UI_BingoInfoPopup);
        BlessInfoPopup details = GetPopup<BlessInfoPopup>();
        details.Prepare(bless, screenPosition);
        TransitionCanvasManager? covers = TransitionCanvasManager.InstanceOrNone;
        details.MoveToFrontUnder(covers?.IsResultPanelVisible() == true ? covers.Object : UIManager.Instance?.CurrentOpenPopup?.Object.Parent);
        details.Open();
    }

    /// <summary>The result of a run has gone, and with it the canvas that the details lay on.</summary>
    public void ReparentBlessInfoBackIfOnTransition() => FindPopup<BlessInfoPopup>()?.RestoreHomeParent();

    protected override void Created()
    {
        base.Created();
        if (IsAlive) BingoSlotUI.OnInfoPopupRequested += ShowBlessInfoPopup;
    }

    protected override void Destroyed()
    {
        BingoSlotUI.OnInfoPopupRequested -= ShowBlessInfoPopup;
        base.Destroyed();
    }

    internal T GetPopup<T>() where T : PopupUI
    {
        if (FindPopup<T>() is { } known) return known;
        Template template = Popups.TemplateOf(typeof(T));
        SceneObject made = template.Make().Object;
        T popup = made.Get<T>() ?? throw new InvalidOperationException($"{template} has no {typeof(T).Name}.");
        made.IsOn = false;
        made.SetParent(safeAreaGroup.Object);
        _popups[typeof(T)] = popup;
        return popup;
    }

    /// <summary>Null when nobody has asked for it yet.</summary>
    internal T? FindPopup<T>() where T : PopupUI => _popups.GetValueOrDefault(typeof(T)) is T { IsAlive: true } popup ? popup : null;
}
