using Engine;
using static PassService;

/// <summary>One reward of a level: locked, ready or taken.</summary>
public sealed class PassRewardItemSlot : Component
{
    const float ClaimableRise = 34;

    public required Image iconImage;
    public required Text amountText;
    public required Box lockMark,
        canClaimMark,
        claimedMark;

    Item? _currentItem;

    public void Setup(BattlePassTierReward reward, bool isLocked, bool canClaim, bool isClaimed)
    {
        _currentItem = DataManager.Instance.ItemDB.GetItemByID((int)ItemManager.CanonicalToItemIDType(reward.type));
        iconImage.picture = _currentItem?.itemIcon;
        iconImage.Object.IsOn = iconImage.picture is not null;
        amountText.Value = AnimatedCurrencyDisplay.FormatCount(reward.amount);
        bool isTaken = isClaimed && !isLocked;
        // A reward that was taken has no number any more.
        amountText.Object.IsOn = !isTaken;
        // The number stands beside the picture, since the button that claims the reward lies below it.
        amountText.Object.Need<Box>().Shift = new(0, canClaim ? ClaimableRise : 0);
        lockMark.Object.IsOn = isLocked;
        canClaimMark.Object.IsOn = canClaim;
        claimedMark.Object.IsOn = isTaken;
    }

    protected override void Created() =>
        Object.Need<Button>().Authored += () =>
            PopupCanvasManager.Instance.OpenItemSubPopup(_currentItem, Object.Get<Box>());
}
