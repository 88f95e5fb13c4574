using System.Collections;

/// <summary>The board of the run, to look at.</summary>
public sealed class BlessInventoryPopup : PopupUI
{
    public override void InitializeIfNeeded()
    {
        base.InitializeIfNeeded();
        pausesTime = true;
    }

    public override IEnumerator CloseSequence()
    {
        Object.Need<BlessInventoryController>().PrepareCloseSequence();
        return base.CloseSequence();
    }
}
