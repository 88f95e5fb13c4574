using System.Collections;
using Engine;

/// <summary>
/// One piece of news on its paper, over the camp. A tap, its button, its countdown and whatever switches it off can
/// come in the same moment: whoever showed it is told once.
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

    Action? _onClose,
        _onDontShow,
        _told;
    Routine? _moving;
    float _width,
        _rest;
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

    public void Close() => Leave(_onClose);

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

    /// <summary>Something has switched it off, and that counts as a plain close.</summary>
    protected override void Disabled()
    {
        Action? told = _isShown ? _onClose : _told;
        _isShown = false;
        _onClose = null;
        _onDontShow = null;
        _told = null;
        told?.Invoke();
    }

    void Appear(Action? onClose, Action? onDontShow, float seconds)
    {
        // A notice that is still shown counts as closed.
        Object.IsOn = false;
        _onClose = onClose;
        _onDontShow = onDontShow;
        _isShown = true;
        dontShowButton.Object.IsOn = onDontShow is not null;
        countdown.Object.IsOn = seconds > 0;
        canvasGroup.isLocked = false;
        Object.IsOn = true;
        if (Object.IsActive)
            _moving = Run(Co_Show(seconds));
        else
            Disabled();
    }

    void Leave(Action? told)
    {
        if (!_isShown)
            return;
        _isShown = false;
        _told = told;
        canvasGroup.isLocked = true;
        _moving?.Stop();
        _moving = Run(Co_Leave());
    }

    IEnumerator Co_Show(float seconds)
    {
        // The notice before has left it shorter.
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
