using System.Globalization;
using Engine;

/// <summary>
/// Gives each stage the seed of its chance. Saved runs depend on it: the same run finds the same rooms again.
/// </summary>
public static class StageSeeds
{
    public static int Create() => Game.Of<IChance>().Next(1, int.MaxValue);

    /// <summary>A stage of a normal run always gets the same one.</summary>
    public static int Of(StageType stage, int order)
    {
        if (
            stage is StageType.Tutorial or StageType.Camp
            || SaveLoadDataManager.Instance.CurrentGameMode != GameModeType.Normal
            || SaveLoadDataManager.Instance.ActiveRun is not { runSeed: > 0 } run
        )
            return Create();
        return StableHash.Positive(
            string.Create(
                CultureInfo.InvariantCulture,
                $"{run.runSeed}|stage:{(int)stage}|order:{order}|normal:{run.normalStageIndex}"
            ),
            "stageSeed"
        );
    }
}
