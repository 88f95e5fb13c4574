using Engine;

/// <summary>One slot of a board: a blessing in the colour of its tag, and whether it is cursed.</summary>
public sealed class BingoSlotUI : Component
{
    public required Image setImage, tagImage;
    public required Box cursedVisual;

    /// <summary>Small boards show signs only, and have a mark for those in a finished line.</summary>
    public Image? blessImage, frameImage;
    public Box? lineVisual;

    public void SetBless(BlessInstance? bless, TagColorMapping? mapping, Color? frameColor = null)
    {
        mapping ??= BingoManager.Instance?.colorMapping;
        if (frameImage is not null) frameImage.tint = frameColor?.WithAlpha(1) ?? mapping?.noneBingoColor ?? frameImage.tint;
        if (lineVisual is not null) lineVisual.Object.IsOn = frameColor is { } color && color != mapping?.noneBingoColor;
        Show(blessImage, bless?.BaseData?.itemIcon);
        Picture? sign = null;
        setImage.Object.IsOn = false;
        if (bless is { ActiveTags.Count: > 0 } && mapping is not null)
        {
            BlessTag tag = bless.ActiveTags.First();
            setImage.tint = mapping.GetColorByTag(tag);
            setImage.Object.IsOn = true;
            sign = (int)tag < mapping.tagImages.Count ? mapping.tagImages[(int)tag] : null;
        }
        Show(tagImage, sign);
    }

    public void SetCursed(bool isCursed) => cursedVisual.Object.IsOn = isCursed;

    static void Show(Image? image, Picture? picture)
    {
        if (image is not null) (image.picture, image.Object.IsOn) = (picture, picture is not null);
    }
}
