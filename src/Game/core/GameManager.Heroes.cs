using Engine;

/// <summary>The heroes in play.</summary>
public partial class GameManager
{
    /// <summary>The first one is the one that is played.</summary>
    public static List<Player> AllPlayers => Game.Own<HeroList>();

    public static CameraController? MainCameraFollow => CameraController.InstanceOrNone;

    // Owners of changed stats, by which they are taken away again.
    public static object CharacterPracticeHpOverrideSource { get; } = new();
    public static object RecommendedPowerDamageReductionSource { get; } = new();

    public Player? ActivePlayer => GetCharacterByIndex(0);

    public Player? GetCharacterByIndex(int idx) => idx >= 0 && idx < AllPlayers.Count ? AllPlayers[idx] : null;

    void PlayerSpawned(Player player)
    {
        BingoManager.Instance?.Initialize(player);
        BlessManager.Instance?.LoadFromRuntime(player);
        BingoManager.Instance?.LoadFromRuntime(player);
        KarmaManager.Instance?.LoadFromRuntime(player);
        SaveLoadDataManager.Instance?.ReapplyConsumableMaxHpBonus(player);
        player.CompletePendingBingoHealthRestore();
        MainCameraFollow?.FallowStart();
        MainCameraFollow?.SnapToTargetImmediate();
    }

    sealed class HeroList : List<Player>;
}
