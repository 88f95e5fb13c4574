using System.Numerics;
using Engine;

/// <summary>
/// Base of every popup and full screen. It opens and closes with an animation, darkens what lies behind it, and closes
/// by its close button. <see cref="global::UIManager"/> keeps the stack of open popups.
/// </summary>
/// <remarks>
/// Each opening calls three hooks: <see cref="OnOpen"/> fills the popup, <see cref="Shown"/> starts what moves on it,
/// and <see cref="Dismissed"/> ends what belongs to this opening, however the popup goes. What it listens to begins in
/// <see cref="Enabled"/> and ends in <see cref="Disabled"/>, as in all components.
/// </remarks>
public partial class PopupUI : Component
{
    public PopupBehavior behavior = PopupBehavior.Modal;
    public PopupAnimType animType = PopupAnimType.RectScaleNormal;
    public Button? closeButton;

    /// <summary>If it is left out, the image of an object "Dim" in the popup or beside it is used.</summary>
    public Image? dimImage;
    public bool dimClickToClose = true;
    public float dimTargetAlpha = 0.8f;
    public float dimFadeInDuration = 0.12f;
    public float dimFadeOutDuration = 0.12f;

    /// <summary>The part that grows or fades. If it is left out, the whole popup does.</summary>
    public Box contentRoot = null!; // Found by AutoWireReferences.
    public float scaleInDuration = 0.25f;
    public float scaleOutDuration = 0.2f;
    public Ease scaleInEase = Ease.OutBack;
    public Ease scaleOutEase = Ease.InSine;
    public float contentFadeInDuration = 0.2f;
    public float contentFadeOutDuration = 0.15f;
    public bool useUnscaledTime = true;
    public bool pausesTime = true;
    public bool promoteToFrontOnUIManagerStack = true;

    bool _initialized;
    Group? _group,
        _contentGroup;

    /// <summary>
    /// Fades and locks the whole popup. <see cref="UIManager"/> decides when it is locked; see <see cref="IsBusy"/>.
    /// </summary>
    public Group canvasGroup => _group ??= Object.Get<Group>() ?? Object.Add(new Group());

    /// <summary>The stack that holds it.</summary>
    public UIManager UIManager { get; set; } = null!; // Set before the popup opens.

    /// <summary>
    /// Where the popup lies while it is closed. Whoever opens it in front of something special, such as the result of a
    /// run, may move it there: it returns by itself, and so do those that open over it.
    /// </summary>
    internal SceneObject? Home { get; set; }

    /// <summary>True from the first moment of the opening to the first moment of the closing.</summary>
    public bool IsOpen => Stage is PopupStage.Opening or PopupStage.Open;
    public PopupBehavior Behavior => behavior;
    public bool PausesTime => pausesTime;
    public bool PromoteToFrontOnUIManagerStack => promoteToFrontOnUIManagerStack;

    /// <summary>
    /// Set while something that the player has called for here is under way. The popup takes no presses then. It ends
    /// by itself when the popup opens anew.
    /// </summary>
    public bool IsBusy
    {
        get;
        set
        {
            field = value;
            UIManager.Instance.LockAllButFront();
        }
    }

    internal PopupStage Stage
    {
        get;
        private set
        {
            field = value;
            UIManager.Instance.LockAllButFront();
        }
    }

    /// <summary>The newest opening or closing, which <see cref="UIManager"/> runs.</summary>
    internal Routine? Movement { get; set; }

    bool TakesTaps => behavior == PopupBehavior.Modal || dimClickToClose;

    /// <summary>
    /// Runs once: when the popup is first opened or first active, whichever comes first. Overrides begin with a call of
    /// the base.
    /// </summary>
    public virtual void InitializeIfNeeded()
    {
        if (_initialized)
            return;
        _initialized = true;
        AutoWireReferences();
        closeButton?.Clicked += PressClose;
        _contentGroup = contentRoot.Object.Get<Group>();
        // All that moves on the popup goes on while the game is paused.
        Object.UsesRealTime = true;
        if (!Object.IsActive)
            RestContent();
    }

    protected virtual void AutoWireReferences()
    {
        dimImage ??= (Object.Find("Dim") ?? Object.Parent?.Find("Dim"))?.Get<Image>();
        contentRoot ??= Object.Need<Box>();
    }

    public virtual void Open() => UIManager.Instance.OpenPopup(this);

    /// <summary>
    /// Fills the popup and opens it. If it still closes, that ends before, or its end would undo the filling.
    /// </summary>
    protected void OpenWith(Action fill)
    {
        EndClosing();
        fill();
        Open();
    }

    /// <summary>For a popup that is filled by one call and opened by another. See <see cref="OpenWith"/>.</summary>
    protected void EndClosing()
    {
        if (Stage == PopupStage.Closing)
            UIManager.DropPopup(this);
    }

    /// <summary>Also while the popup is being filled, as when it has nothing to show: it is never seen then.</summary>
    public virtual void Close()
    {
        if (!IsOpen && Stage != PopupStage.Arriving)
            return;
        OnClose();
        UIManager.Instance.CloseSpecificPopup(this);
    }

    /// <summary>
    /// Called by Escape and by the back button of a game pad. A popup that players can't close stays.
    /// </summary>
    public virtual void GoBack()
    {
        if (closeButton is { isPressable: true } || dimClickToClose)
            Close();
    }

    /// <summary>Called by the close button. A popup with several steps may go back by one instead.</summary>
    protected virtual void PressClose() => Close();

    /// <summary>Called by a tap on the dim, where that closes the popup.</summary>
    public virtual void TapBeside(Vector2 point) => Close();

    /// <summary>Fills the popup, whose object isn't active yet.</summary>
    protected virtual void OnOpen() { }

    /// <summary>
    /// Called once for each opening, when the popup is active and begins to appear. It doesn't hear the player yet.
    /// </summary>
    protected virtual void Shown() { }

    /// <summary>
    /// Called once after each <see cref="OnOpen"/>, when the popup doesn't count as open any more: whoever has closed
    /// it, also if it goes with its scene. It may still be seen as it closes. <see cref="Disabled"/> comes only then,
    /// but also when a parent is switched off for a while.
    /// </summary>
    protected virtual void Dismissed() { }

    /// <summary>Called only by <see cref="Close"/>, and before that. Most want <see cref="Dismissed"/>.</summary>
    protected virtual void OnClose() { }

    public void InvokeOnOpenAfterUIManagerAccepted() => OnOpen();

    public void ConfigureDimClickToClose(bool enabled)
    {
        dimClickToClose = enabled;
        if (dimImage?.Object.Get<DimClickCloser>() is { } closer)
            closer.IsOn = enabled;
    }

    /// <summary>For a popup that is shown inside another screen.</summary>
    protected void PrepareEmbeddedVisualState()
    {
        InitializeIfNeeded();
        KillTweens();
        canvasGroup.isLocked = false;
        canvasGroup.letsThrough = false;
        ShowWhole();
    }

    protected override void Created() => InitializeIfNeeded();

    protected override void Enabled()
    {
        PrepareDim();
        if (!IsOpen)
            return;
        // A parent of the popup was switched off and on again while the popup was open.
        ShowWhole();
        ShowBackdrop();
        UIManager.Settle();
    }

    protected override void Disabled()
    {
        Rest();
        if (IsOpen)
            UIManager.Settle();
    }

    protected override void Destroyed()
    {
        Movement?.Stop();
        TellDismissed();
    }

    void ShowWhole()
    {
        canvasGroup.alpha = 1;
        SetContent(1, 1);
        SetDimVisible(true, animate: false);
    }

    /// <summary>Hides all parts, so that the next opening doesn't begin with a flicker.</summary>
    void Rest()
    {
        KillTweens();
        SetDimVisible(false, animate: false);
        if (_backdrop is not null)
            _backdrop.IsOn = false;
        canvasGroup.alpha = 0;
        RestContent();
    }

    void RestContent() =>
        SetContent(animType == PopupAnimType.RectScaleNormal ? 0 : 1, animType == PopupAnimType.RectFade ? 0 : 1);

    void SetContent(float scale, float alpha)
    {
        contentRoot.Object.LocalScale = new(scale);
        if (_contentGroup is not null)
            _contentGroup.alpha = alpha;
    }
}
