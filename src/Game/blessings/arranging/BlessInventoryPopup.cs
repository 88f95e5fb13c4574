/// <summary>The board of the run, to look at.</summary>
public sealed class BlessInventoryPopup : PopupUI
{
    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        pausesTime = true;
    }

    protected override void Dismissed() => Object.Need<BlessInventoryController>().PrepareCloseSequence();
}
