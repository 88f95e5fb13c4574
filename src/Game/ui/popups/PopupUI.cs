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
    public Box? contentRoot;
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

    /// <summary>From the first moment of its opening to the first one of its closing.</summary>
    public bool IsOpen => Stage is PopupStage.Opening or PopupStage.Open;
    public PopupBehavior Behavior => behavior;
    public bool PausesTime => pausesTime;
    public bool PromoteToFrontOnUIManagerStack => promoteToFrontOnUIManagerStack;

    /// <summary>
    /// Where keys and game pads begin as long as its main button can't be pressed. Null leaves it to them.
    /// </summary>
    public virtual Touchable? FirstForKeys => null;

    /// <summary>Where keys take what they have lifted first; null for whatever lies that way.</summary>
    public virtual Touchable? FirstPlaceForKeys(Touchable lifted, Vector2 way) => null;

    /// <summary>Whoever has laid something down with keys is then at the main button, or else stays there.</summary>
    public virtual bool KeepsKeysWhereLaid => false;

    /// <summary>Only a second press that way carries what keys have lifted there.</summary>
    public virtual bool IsDoubtfulForKeys(Touchable lifted, Touchable place) => false;

    /// <summary>Keys have led the frame there.</summary>
    public virtual void LookAt(Touchable element) { }

    /// <summary>Since it came. What keys confirm before that nobody can have meant for it.</summary>
    public virtual float SecondsUntilRead => Spends.UnseenSeconds;

    /// <summary>Whatever was pressed just before it, nobody has asked for it.</summary>
    protected virtual bool ComesByItself => false;

    internal PopupStage Stage { get; set; }

    /// <summary>In real time.</summary>
    internal double CameAt { get; set; }

    /// <summary>Its main button, if keys could press it since it came.</summary>
    internal Button? OfferedToKeys { get; set; }

    /// <summary>By its button or by speaking to somebody, and not by running into him.</summary>
    bool WasCalled { get; set; }

    bool TakesTaps => behavior == PopupBehavior.Modal || dimClickToClose;

    /// <summary>
    /// Once, and before it was ever active when it is opened first. Whoever overrides it calls it first.
    /// </summary>
    public virtual void InitializeIfNeeded()
    {
        if (_initialized)
            return;
        _initialized = true;
        AutoWireReferences();
        _contentGroup = contentRoot?.Object.Get<Group>();
        // Also what sparkles on it goes on while play waits.
        Object.UsesRealTime = true;
        if (!Object.IsActive)
            RestContent();
    }

    protected virtual void AutoWireReferences()
    {
        dimImage ??= (Object.Find("Dim") ?? Object.Parent?.Find("Dim"))?.Get<Image>();
        contentRoot ??= Object.Get<Box>();
    }

    public virtual void Open()
    {
        if (IsOpen)
            return;
        UIManager.Instance.OpenPopup(this);
    }

    public virtual void Close()
    {
        if (!IsOpen)
            return;
        OnClose();
        UIManager.Instance.CloseSpecificPopup(this);
    }

    /// <summary>Escape, or the back button of a pad. One that offers no way out stays.</summary>
    public virtual void GoBack()
    {
        if (closeButton is { isPressable: true } || dimClickToClose)
            Close();
    }

    /// <summary>Its close button. One with several steps may lead back by one of them.</summary>
    protected virtual void PressClose() => Close();

    /// <summary>On its dim, where that closes it.</summary>
    public virtual void TapBeside(Vector2 point) => Close();

    /// <summary>The place to fill it. Its object isn't active yet.</summary>
    protected virtual void OnOpen() { }

    /// <summary>Before the closing is seen. The stack's own closes don't call it.</summary>
    protected virtual void OnClose() { }

    public void InvokeOnOpenAfterUIManagerAccepted() => OnOpen();

    /// <summary>Closed at once, without <see cref="OnClose"/>.</summary>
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

    /// <summary>For one that is shown inside another screen.</summary>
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
        // Something around it was switched off and on again while it was open.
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

    /// <summary>How it waits for the next opening, which would flicker otherwise.</summary>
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
        if (contentRoot is not null)
            contentRoot.Object.LocalScale = new(scale);
        if (_contentGroup is not null)
            _contentGroup.alpha = alpha;
    }
}
