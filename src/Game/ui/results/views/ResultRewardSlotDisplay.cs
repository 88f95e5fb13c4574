using Engine;

public sealed partial class ResultPanel
{
    /// <summary>One thing that was won. A press tells what it is for.</summary>
    public sealed class ResultRewardSlotDisplay : Component
    {
        public required Image iconImage;
        public required Text amountText;
        public required Button button;

        Item? _item;

        /// <param name="item">Null for one that no catalog knows: only the amount is read.</param>
        public void Show(Item? item, string amount)
        {
            Object.IsOn = true;
            (_item, button.isPressable) = (item, item is not null);
            iconImage.picture = item?.itemIcon;
            iconImage.Object.IsOn = item is not null;
            amountText.Value = amount;
        }

        protected override void Created() =>
            button.Clicked += () => PopupCanvasManager.Instance.OpenItemSubPopup(_item, Object.Get<Box>());
    }
}
