using Engine;

public sealed partial class ResultPanel
{
    /// <summary>One thing that was won.</summary>
    public sealed class ResultRewardSlotDisplay : Component
    {
        public required Image iconImage;
        public required Text amountText;

        /// <summary>Without a picture, only the amount is read.</summary>
        public void Show(Picture? icon, string amount)
        {
            Object.IsOn = true;
            (iconImage.picture, iconImage.Object.IsOn, amountText.Value) = (icon, icon is not null, amount);
        }
    }

    /// <summary>Shows as many as there are slots.</summary>
    void Fill(ResultRewardSlotDisplay[] slots, IReadOnlyList<RewardPopup.RewardItemData> rewards)
    {
        ItemDatabase? items = DataManager.Instance?.ItemDB;
        for (int i = 0; i < slots.Length; i++)
            if (i < rewards.Count) slots[i].Show(items?.GetItemByID((int)rewards[i].itemType)?.itemIcon, AnimatedCurrencyDisplay.FormatCount(rewards[i].amount));
            else slots[i].Object.IsOn = false;
    }
}
