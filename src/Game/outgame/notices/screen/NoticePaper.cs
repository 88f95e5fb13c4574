using Engine;

/// <summary>A piece of news, pinned to the board.</summary>
public sealed class NoticePaper : Component
{
    public required Text title,
        more;
    public required Image sign;

    /// <summary>
    /// The paper's own words and picture, as its file says them. Null until news have taken their place.
    /// </summary>
    NoticeData? _own;

    public void Show(NoticeData notice)
    {
        _own ??= new()
        {
            // The file of the board fills all three.
            titleKey = title.text!.Name,
            contentKey = more.text!.Name,
            iconUrl = sign.picture!.Name,
        };
        title.Value = notice.titleKey;
        more.Value = notice.contentKey;
        NoticePictures.Show(sign, notice.iconUrl);
    }

    public void ShowOwn()
    {
        if (_own is null)
            return;
        title.Show(_own.titleKey);
        more.Show(_own.contentKey);
        NoticePictures.Show(sign, _own.iconUrl);
    }
}
