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

    /// <param name="requestedSkinIndex">-1 for the one that the player chose.</param>
    public void SpawnPlayerAt(CharacterSpawnData spawn, int requestedSkinIndex)
    {
        if (DataManager.Instance?.PlayerDB?.GetPlayerByType(currentPlayerType)?.GetSkinPrefab(Math.Max(0, requestedSkinIndex)) is not { } template) return;
        if (GridRepository.Instance?.GetGridAt(RoomRngKeyUtility.ToGridPos(spawn.SpawnPos)) is not { } cell) return;
        SceneObject body = Pool.Get(template, Character.PlaceOf(cell));
        if (body.Get<Player>() is not { } player) return;
        player.PlayerInitializeFromRuntime(cell, preserveCombatVitals: false);
        if (!player.RuntimeInitializationSucceeded)
        {
            Pool.Return(body);
            return;
        }
        AllPlayers.Add(player);
        if (EventManager.TryGetInstance(out EventManager? events)) events.OnPlayerSpawned?.Invoke(player);
    }

    public void HydrateAndPlace(Player player, CharacterSpawnData spawn, bool preserveCombatVitals) => RelocatePlayer(player, spawn);

    public void RelocatePlayer(Player player, CharacterSpawnData spawn)
    {
        player.CancelCurrentActionAndIdle(false, true);
        player.TeleportToGrid(GridRepository.Instance?.GetGridAt(RoomRngKeyUtility.ToGridPos(spawn.SpawnPos)));
    }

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
