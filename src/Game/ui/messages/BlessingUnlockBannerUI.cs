using System.Collections;
using System.Numerics;
using Engine;

/// <summary>
/// Announces a new blessing, in front of whatever popup is open. In a run it lies where it hides the least, and goes as
/// soon as the player opens something else.
/// </summary>
public sealed class BlessingUnlockBannerUI : Component
{
    public required Image blessingIconImage;
    public required Text unlockInfoText;
    public Group? panelCanvasGroup;
    public float fadeOutDuration = 0.2f;

    Routine? _routine;

    bool _liesInRoom;

    Group Group => panelCanvasGroup ??= Object.Need<Group>();

    public void Show(Picture? icon, string unlockInfoKey, float displaySeconds, params object[] formatArgs)
    {
        unlockInfoText.Show(unlockInfoKey, formatArgs);
        Show(icon, displaySeconds);
    }

    public void ShowRawText(Picture? icon, string unlockInfoText, float displaySeconds)
    {
        this.unlockInfoText.Value = unlockInfoText;
        Show(icon, displaySeconds);
    }

    public void HideImmediate()
    {
        _routine?.Stop();
        Group.alpha = 0;
        Object.IsOn = false;
    }

    protected override void LateUpdate()
    {
        if (_liesInRoom && UIManager.Instance.CurrentOpenPopup is not null)
            HideImmediate();
    }

    void Show(Picture? icon, float displaySeconds)
    {
        _routine?.Stop();
        Object.ActivatePath();
        blessingIconImage.picture = icon;
        blessingIconImage.Object.IsOn = icon is not null;
        _liesInRoom = SystemMessages.IsInRun;
        Box box = Object.Need<Box>();
        // Measured before it pops up.
        Object.LocalScale = Vector2.One;
        box.Shift = _liesInRoom ? FreePlace.ShiftOf(box) : default;
        _routine = Run(Co_Show(displaySeconds));
    }

    IEnumerator Co_Show(float displaySeconds)
    {
        (SceneObject? parent, int place) = (Object.Parent, Object.Place);
        if (UIManager.Instance.CurrentOpenPopup?.Object.Parent is { } group)
            Object.SetParent(group);
        Object.Place = int.MaxValue;
        try
        {
            yield return Object.Co_ShowAndFade(Group, displaySeconds, fadeOutDuration);
        }
        finally
        {
            // Switched off first, or it would be seen again when it leaves a group that is switched off.
            Object.IsOn = false;
            if (Object.IsAlive && parent is { IsAlive: true })
            {
                if (Object.Parent != parent)
                    Object.SetParent(parent);
                Object.Place = place;
            }
        }
    }
}
