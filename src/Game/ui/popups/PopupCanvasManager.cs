using System.Collections;
using Engine;

/// <summary>
/// The canvas of a scene's popups, and of the messages in front of them. <see cref="Popups"/> opens popups. Most other
/// members are one line that leads to another class, and lie in the folder of their subject, in a file of this class.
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
    public required PowerUpIndicatorController powerUpIndicator;

    readonly Dictionary<Type, PopupUI> _popups = [];

    public SystemMessageUI systemMessageUI => messages.systemMessageUI;

    public SceneObject GetSafeAreaGroupTransform() => safeAreaGroup.Object;

    public Routine RunLoadingTask(IEnumerator task) => loading.ShowDuring(task);

    public void ShowSystemMessage(
        string message,
        float? displaySeconds = null,
        bool waitForClick = false,
        Action? onComplete = null
    ) => messages.Show(message, displaySeconds, waitForClick, onComplete);

    public void ShowSystemMessageType2(
        string message,
        float? displaySeconds = null,
        bool waitForClick = false,
        Action? onComplete = null
    ) => messages.ShowType2(message, displaySeconds, waitForClick, onComplete);

    public void ShowSystemMessageHere(string message, float displaySeconds) =>
        messages.ShowHere(message, displaySeconds);

    public void ShowBossIntroUI(bool show) => banners.ShowBossIntro(show);

    public void OpenRewardPopup(IReadOnlyList<RewardPopup.RewardItemData>? received) => rewards.Show(received);

    protected override void Created()
    {
        base.Created();
        if (IsAlive)
            BingoSlotUI.OnInfoPopupRequested += ShowBlessInfoPopup;
    }

    protected override void Destroyed()
    {
        BingoSlotUI.OnInfoPopupRequested -= ShowBlessInfoPopup;
        base.Destroyed();
    }

    internal T GetPopup<T>()
        where T : PopupUI => FindPopup<T>() ?? (T)Make(Popups.TemplateOf(typeof(T)));

    /// <summary>The popup that is made from that file.</summary>
    internal PopupUI GetPopup(Template template) =>
        _popups.Values.FirstOrDefault(known => Popups.TemplateOf(known.GetType()) == template) ?? Make(template);

    /// <summary>
    /// Null when nobody has asked for it yet, and on the canvas of a scene that has ended: a routine may still hold it.
    /// </summary>
    internal T? FindPopup<T>()
        where T : PopupUI => _popups.GetValueOrDefault(typeof(T)) is T { IsAlive: true } popup ? popup : null;

    PopupUI Make(Template template)
    {
        SceneObject made = template.Make().Object;
        PopupUI popup = made.Need<PopupUI>();
        made.IsOn = false;
        popup.Home = safeAreaGroup.Object;
        made.SetParent(popup.Home);
        _popups[popup.GetType()] = popup;
        return popup;
    }
}
