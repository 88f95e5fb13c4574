using Engine;

/// <summary>Names that others use for parts of the page, which now lie in its rows and corners.</summary>
public sealed partial class ShellCollectEventPopupUI
{
    public Text remainTimeText => corners.remainingText;
    public Text shellValueText => corners.ownedText;
    public Text dropProgressText => drops.count;
    public Slider dropProgressSlider => drops.slider;
    public Button claimButton => gift.claim;
    public Box claimButtonRoot => gift.claim.Object.Need<Box>();
    public Box claimedButtonRoot => gift.done;
}
