using Engine;

/// <summary>
/// An altar that always offers the same blessing, whatever the hero has or may be offered. It offers another one only
/// if its own is switched off (<see cref="RunContentPolicyRuntimeService"/>).
/// </summary>
public sealed class FixedBlessingAltarController : BlessingAltarController
{
    /// <summary>0 for any blessing, as other altars offer it.</summary>
    public int fixedItemID;
    public BlessTag fixedTag;

    internal override bool DrawsSign => false;

    public override Item? DetermineBlessing(out bool isFixed, out BlessTag fixedTag)
    {
        if (DataManager.Instance.ItemDB.GetItemByID(fixedItemID) is not Bless own)
            return base.DetermineBlessing(out isFixed, out fixedTag);
        if (RunContentPolicyRuntimeService.IsBlessDisabled(fixedItemID))
        {
            Log.Warning(
                $"[RunContentPolicy] fixed altar bless disabled; falling back to eligible pool. itemId={fixedItemID}"
            );
            return base.DetermineBlessing(out isFixed, out fixedTag);
        }
        isFixed = true;
        fixedTag = this.fixedTag;
        return own;
    }
}
