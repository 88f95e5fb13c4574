using System.Collections;
using Engine;

/// <summary>
/// Base of every popup and full screen: opens and closes in one way, darkens what lies behind it and hangs its close button.
/// So far only the calls are there; nothing opens yet.
/// </summary>
public partial class PopupUI : Component
{
    public PopupBehavior behavior = PopupBehavior.Modal;
    public PopupAnimType animType = PopupAnimType.RectScaleNormal;
    public Button? closeButton;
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

    public Group? canvasGroup { get; private set; }

    /// <summary>The stack that holds it.</summary>
    public UIManager? UIManager { get; set; }

    public bool IsOpen { get; private set; }
    public PopupBehavior Behavior => behavior;
    public bool PausesTime => pausesTime;
    public bool PromoteToFrontOnUIManagerStack => promoteToFrontOnUIManagerStack;

    public virtual void InitializeIfNeeded() { }
    protected virtual void AutoWireReferences() { }

    public virtual void Open() { }
    public virtual void Close() { }

    /// <summary>The place to fill it. Its object isn't active yet.</summary>
    protected virtual void OnOpen() { }
    protected virtual void OnClose() { }

    public virtual IEnumerator OpenSequence() { yield break; }
    protected virtual IEnumerator PlayOpenAnimation() { yield break; }
    public virtual IEnumerator CloseSequence() { yield break; }
    protected virtual IEnumerator PlayCloseAnimation() { yield break; }

    public void InvokeOnOpenAfterUIManagerAccepted() => OnOpen();

    /// <summary>Closed at once, without <see cref="OnClose"/>.</summary>
    public void ForceBootOff() { }

    public void ConfigureDimClickToClose(bool enabled) => dimClickToClose = enabled;

    /// <summary>For one that is shown inside another screen.</summary>
    protected void PrepareEmbeddedVisualState() { }
}
