/*
 * Levels of a mine pass come from the larger of the server's and this device's floor counts, which
 * the inherited level walk sets against each level's need.
 */
using Engine;
using static PassService;

/// <summary>Counts the floors of the mine.</summary>
sealed class MinePass : PassKind
{
    public override bool IsKnown => GetLocalHighestNormalStageCleared() >= HiddenMinePassUnlockStageIndex;
    public override bool HasCountedSigns => true;

    /// <summary>
    /// Where no level tells its need, 45 floors reach level 2: the sums run 20, 40, 60, and 60 is
    /// too many.
    /// </summary>
    protected override int UsualNeed => DefaultHiddenMineFloorsPerTier;

    public override int Count(BattlePassDetail pass) =>
        Math.Max(pass.currentPassXp, HiddenMineLocalState.FloorProgress);

    /// <summary>Levels are never lost, whatever this device has counted.</summary>
    public override void Refresh(BattlePassDetail pass)
    {
        // TellSource shows this field as it stands, so the merged count must be written here.
        pass.currentPassXp = Count(pass);
        pass.currentLevel = Math.Max(pass.currentLevel, Reached(pass));
    }

    public override void TellSource(Text text, BattlePassDetail pass) =>
        text.Show("UI_MineProgress_Format", pass.currentPassXp);
}
