using System.Numerics;
using Engine;

/// <summary>
/// Base of every popup and full screen: opens and closes in one way, darkens what lies behind it and hangs its close
/// button. The stack, <see cref="global::UIManager"/>, decides which one is on top.
/// </summary>
public partial class PopupUI : Component
{
    public PopupBehavior behavior = PopupBehavior.Modal;
    public PopupAnimType animType = PopupAnimType.RectScaleNormal;
    public Button? closeButton;

    /// <summary>Left out, the picture of a "Dim" in it or beside it.</summary>
    public Image? dimImage;
    public bool dimClickToClose = true;
    public float dimTargetAlpha = 0.8f;
    public float dimFadeInDuration = 0.12f;
    public float dimFadeOutDuration = 0.12f;

    /// <summary>The part that grows or fades; left out, all of it.</summary>
    public Box contentRoot = null!; // Found by AutoWireReferences.
    public float scaleInDuration = 0.25f;
    public float scaleOutDuration = 0.2f;
    public Ease scaleInEase = Ease.OutBack;
    public Ease scaleOutEase = Ease.InSine;
    public float contentFadeInDuration = 0.2f;
    public float contentFadeOutDuration = 0.15f;
    public bool useUnscaledTime = true;

    /// <summary>For popups that open under a tapping finger.</summary>
    public bool lockInteractionOnOpen;

    /// <summary>Counted from the beginning of the opening.</summary>
    public float openInteractionLockDuration = 1;
    public bool pausesTime = true;
    public bool promoteToFrontOnUIManagerStack = true;

    bool _initialized;
    Group? _group,
        _contentGroup;

    /// <summary>Fades and locks all of it.</summary>
    public Group canvasGroup => _group ??= Object.Get<Group>() ?? Object.Add(new Group());

    /// <summary>The stack that holds it.</summary>
    public UIManager? UIManager { get; set; }

    /// <summary>True from the first moment of the opening to the first moment of the closing.</summary>
    public bool IsOpen => Stage is PopupStage.Opening or PopupStage.Open;
    public PopupBehavior Behavior => behavior;
    public bool PausesTime => pausesTime;
    public bool PromoteToFrontOnUIManagerStack => promoteToFrontOnUIManagerStack;

    /// <summary>
    /// Where keys and game pads begin as long as its main button can't be pressed. Null leaves it to them.
    /// </summary>
    public virtual Touchable? FirstForKeys => null;

    /// <summary>The button around which the frame lies instead of one that spends something.</summary>
    public virtual Button? WayBackForKeys => closeButton;

    /// <summary>
    /// The first place to which keys carry a lifted element; null for the nearest one in that direction.
    /// </summary>
    public virtual Touchable? FirstPlaceForKeys(Touchable lifted, Vector2 way) => null;

    /// <summary>
    /// Whether the frame stays where keys have laid something down, instead of going to the main button.
    /// </summary>
    public virtual bool KeepsKeysWhereLaid => false;

    /// <summary>Whether keys carry a lifted element to that place only by a second press.</summary>
    public virtual bool IsDoubtfulForKeys(Touchable lifted, Touchable place) => false;

    /// <summary>Called when keys have led the frame to an element.</summary>
    public virtual void LookAt(Touchable element) { }

    /// <summary>Called when the confirming key finds the main button still locked.</summary>
    public virtual void RefuseKey() { }

    /// <summary>How long after the popup came a confirming key can't be meant for it yet.</summary>
    public virtual float SecondsUntilRead => Spends.UnseenSeconds;

    /// <summary>True for a popup that nobody has asked for, whatever was pressed just before.</summary>
    protected virtual bool ComesByItself => false;

    /// <summary>
    /// True for a popup that hears presses as soon as it lies still, and itself keeps those of a fight from whatever
    /// can't be taken back.
    /// </summary>
    protected virtual bool GuardsItself => false;

    internal PopupStage Stage { get; set; }

    /// <summary>When the popup came, in real time.</summary>
    internal double CameAt { get; set; }

    /// <summary>The main button, if keys could press it since the popup came.</summary>
    internal Button? OfferedToKeys { get; set; }

    /// <summary>Whether the player has asked for the popup: by a button or by speaking to somebody.</summary>
    bool WasCalled { get; set; }

    bool TakesTaps => behavior == PopupBehavior.Modal || dimClickToClose;

    /// <summary>
    /// Runs once, and before the popup was ever active when it is opened first. Overrides begin with a call of the
    /// base.
    /// </summary>
    public virtual void InitializeIfNeeded()
    {
        if (_initialized)
            return;
        _initialized = true;
        AutoWireReferences();
        _contentGroup = contentRoot.Object.Get<Group>();
        // All that moves on the popup goes on while play waits.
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

    public virtual void Close()
    {
        if (!IsOpen)
            return;
        OnClose();
        UIManager.Instance.CloseSpecificPopup(this);
    }

    /// <summary>Called by Escape and by the back button of a pad. A popup without a way out stays.</summary>
    public virtual void GoBack()
    {
        if (closeButton is { isPressable: true } || dimClickToClose)
            Close();
    }

    /// <summary>Called by the close button. A popup with several steps may lead back by one of them.</summary>
    protected virtual void PressClose() => Close();

    /// <summary>Called by a tap on the dim, where that closes the popup.</summary>
    public virtual void TapBeside(Vector2 point) => Close();

    /// <summary>Fills the popup, whose object isn't active yet.</summary>
    protected virtual void OnOpen() { }

    /// <summary>Called before the closing is seen, but not when the stack closes the popup by itself.</summary>
    protected virtual void OnClose() { }

    public void InvokeOnOpenAfterUIManagerAccepted() => OnOpen();

    /// <summary>Closes the popup at once, without <see cref="OnClose"/>.</summary>
    public void ForceBootOff()
    {
        InitializeIfNeeded();
        _showing++;
        Stage = PopupStage.Closed;
        canvasGroup.isLocked = true;
        canvasGroup.letsThrough = true;
        Rest();
        Object.IsOn = false;
    }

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
        // Something around the popup was switched off and on again while it was open.
        ShowWhole();
        ShowBackdrop();
        UIManager?.Settle();
    }

    protected override void Disabled()
    {
        Rest();
        if (IsOpen)
            UIManager?.Settle();
    }

    void ShowWhole()
    {
        canvasGroup.alpha = 1;
        SetContent(1, 1);
        SetDimVisible(true, animate: false);
    }

    /// <summary>Hides all parts for the next opening, which would flicker otherwise.</summary>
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
