using Engine;

/// <summary>One slot of a board: a blessing in the colour of its tag, and whether it is cursed.</summary>
public sealed class BingoSlotUI : Component
{
    public required Image setImage, blessImage, frameImage, tagImage;
    public required Box cursedVisual;

    public void SetBless(BlessInstance? bless, TagColorMapping? mapping, Color? frameColor = null)
    {
        mapping ??= BingoManager.Instance?.colorMapping;
        frameImage.tint = frameColor?.WithAlpha(1) ?? mapping?.noneBingoColor ?? frameImage.tint;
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

    static void Show(Image image, Picture? picture) => (image.picture, image.Object.IsOn) = (picture, picture is not null);
}
