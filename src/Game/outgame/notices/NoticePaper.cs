using Engine;

/// <summary>A piece of news, pinned to the board.</summary>
public sealed class NoticePaper : Component
{
    public required Text title,
        more;
    public required Image sign;

    public void Show(NoticeData notice)
    {
        title.Value = notice.titleKey;
        more.Value = notice.contentKey;
        NoticePictures.Show(sign, notice.iconUrl);
    }
}
