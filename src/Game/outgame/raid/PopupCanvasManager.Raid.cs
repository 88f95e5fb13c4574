/// <summary>What the border pays, and the damage that is done there, which its boss writes.</summary>
public sealed partial class PopupCanvasManager
{
    public required RaidRecord raidRecord;

    public void OpenBorderBlockadeRewardPopup() => Popups.Open<BorderBlockadeRewardPopupUI>();

    public void SetBorderBlockadeRaidDamage(long cumulativeDamage, long bossMaxHp) =>
        raidRecord.SetDamage(cumulativeDamage, bossMaxHp);

    public void HideBorderBlockadeRaidRecord() => raidRecord.Hide();
}
