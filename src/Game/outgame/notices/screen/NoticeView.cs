using System.Collections;
using Engine;

/// <summary>
/// One piece of news on a paper that lies over the camp. It may be closed by a tap, a button, its countdown and a
/// change of scene, even by several of them at once. Its caller is told only once, when the paper has gone.
/// </summary>
public sealed class NoticeView : Component
{
    public required Group canvasGroup;
    public required Box panelObject,
        countdown,
        bottomLine;
    public required Text titleText,
        contentText;
    public required Image noticeImage;

    /// <summary>A tap anywhere on the paper closes it.</summary>
    public required Button paper;
    public required Button closeButton,
        dontShowButton;

    public float fadeInDuration = 0.3f,
        fadeOutDuration = 0.2f;

    /// <summary>How far the paper drops while it appears.</summary>
    public float drop = 90;

    /// <summary>Called when the paper has gone.</summary>
    Action? _onGone;

    /// <summary>Called in place of the other one if the player never wants to see this notice again.</summary>
    Action? _onDontShow;
    Routine? _showing;

    /// <summary>The length of the countdown's line and the place of the paper, as their file says them.</summary>
    float _width,
        _rest;

    /// <summary>False as soon as the paper begins to go.</summary>
    bool _isShown;

    /// <summary>Shows a notice. If it can't be seen, <paramref name="onClose"/> is told at once.</summary>
    public void Show(NoticeData notice, Action? onClose, Action? onDontShow)
    {
        titleText.Value = notice.titleKey;
        contentText.Value = notice.contentKey;
        NoticePictures.Show(noticeImage, notice.iconUrl);
        Appear(onClose, onDontShow, notice.autoCloseDuration);
    }

    /// <summary>Tells a player who has asked for news that there are none.</summary>
    public void ShowEmpty()
    {
        titleText.Show("UI_No Notice_Name");
        contentText.Show("UI_LatestNews_Name");
        NoticePictures.Show(noticeImage, "");
        Appear(onClose: null, onDontShow: null, seconds: 0);
    }

    public void Close() => Leave(_onGone);

    /// <summary>Closes the notice for a player who never wants to see it again.</summary>
    public void CloseWithDontShow() => Leave(_onDontShow);

    protected override void Created()
    {
        _width = bottomLine.size.X;
        _rest = panelObject.Shift.Y;
        paper.Clicked += Close;
        closeButton.Clicked += Close;
        dontShowButton.Clicked += CloseWithDontShow;
        Object.UsesRealTime = true;
    }

    /// <summary>The paper has gone, or something has switched it off before, which counts as a plain close.</summary>
    protected override void Disabled()
    {
        Action? onGone = _onGone;
        _isShown = false;
        _onGone = null;
        _onDontShow = null;
        onGone?.Invoke();
    }

    void Appear(Action? onClose, Action? onDontShow, float seconds)
    {
        // A notice that is still shown counts as closed.
        Object.IsOn = false;
        _onGone = onClose;
        _onDontShow = onDontShow;
        _isShown = true;
        dontShowButton.Object.IsOn = onDontShow is not null;
        countdown.Object.IsOn = seconds > 0;
        canvasGroup.isLocked = false;
        foreach (Button answer in (ReadOnlySpan<Button>)[paper, closeButton, dontShowButton])
            EarlyPresses.KeepFrom(answer);
        Object.IsOn = true;
        if (Object.IsActive)
            _showing = Run(Co_Show(seconds));
        else
            Disabled(); // Something around it is switched off, so nobody will ever see it.
    }

    void Leave(Action? onGone)
    {
        if (!_isShown)
            return;
        _isShown = false;
        _onGone = onGone;
        canvasGroup.isLocked = true;
        _showing?.Stop();
        Run(Co_Leave());
    }

    IEnumerator Co_Show(float seconds)
    {
        // The countdown of the last notice has made it shorter.
        bottomLine.size.X = _width;
        double start = Clock.RealTime;
        while (!Clock.IsRealOver(start + fadeInDuration))
        {
            float left = 1 - (float)(Clock.RealTime - start) / fadeInDuration;
            Place(1 - left * left);
            yield return null;
        }
        Place(1);
        if (seconds <= 0)
            yield break;
        double end = Clock.RealTime + seconds;
        while (!Clock.IsRealOver(end))
        {
            bottomLine.size.X = _width * (float)((end - Clock.RealTime) / seconds);
            yield return null;
        }
        Close();
    }

    IEnumerator Co_Leave()
    {
        float from = canvasGroup.alpha;
        double end = Clock.RealTime + fadeOutDuration;
        while (!Clock.IsRealOver(end))
        {
            Place(from * (float)(end - Clock.RealTime) / fadeOutDuration);
            yield return null;
        }
        Object.IsOn = false;
    }

    void Place(float part)
    {
        canvasGroup.alpha = part;
        panelObject.Shift = panelObject.Shift with { Y = _rest + drop * (1 - part) };
    }
}
