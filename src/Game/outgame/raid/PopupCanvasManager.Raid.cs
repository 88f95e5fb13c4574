/// <summary>The window with the border's rewards, and the damage counter that its boss keeps up to date.</summary>
public sealed partial class PopupCanvasManager
{
    public required RaidRecord raidRecord;

    public void OpenBorderBlockadeRewardPopup() => Popups.Open<BorderBlockadeRewardPopupUI>();

    public void SetBorderBlockadeRaidDamage(long cumulativeDamage, long bossMaxHp) =>
        raidRecord.SetDamage(cumulativeDamage, bossMaxHp);

    public void HideBorderBlockadeRaidRecord() => raidRecord.Hide();
}
