using Engine;
using static PassService;

/// <summary>Counts the pieces of equipment that the player has drawn for crystal stones since the pass began.</summary>
sealed class DrawsPass : PassKind
{
    public override bool HasGauge => true;
    public override bool HasCountedSigns => true;

    /// <summary>The picture of crystal stones.</summary>
    public override Picture? Icon =>
        // Every id has an item.
        DataManager.Instance.ItemDB.GetItemByID((int)ItemIDType.CrystalStone)!.itemIcon;

    protected override int UsualNeed => DefaultEquipmentDrawXpPerTier;

    /// <summary>The answer to a draw may be newer than that about the pass.</summary>
    public override int Count(BattlePassDetail pass) =>
        Math.Max(
            Reads.Draws.GetValueOrDefault(pass.passId),
            pass.hasEquipmentDrawBaseline ? pass.equipmentDrawCount : 0
        );

    public override void Refresh(BattlePassDetail pass)
    {
        pass.equipmentDrawCount = Count(pass);
        pass.currentLevel = Reached(pass);
    }

    public override Task SyncBeforeClaim() => SyncEquipmentDrawCountFromServerAsync();

    public override void TellSource(Text text, BattlePassDetail pass) => text.Show("UI_EquipmentPass_Desc");
}
