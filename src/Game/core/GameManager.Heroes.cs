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

    internal HeroEntrance Heroes => field ??= new(this);
    HeroSwap Swap => field ??= new(this);

    /// <param name="requestedSkinIndex">-1 for the one that the player chose.</param>
    public void SpawnPlayerAt(CharacterSpawnData spawn, int requestedSkinIndex) =>
        Heroes.Spawn(spawn, requestedSkinIndex);

    public void RelocatePlayer(Player player, CharacterSpawnData spawn) => Heroes.Relocate(player, spawn);

    public void HydrateAndPlace(Player player, CharacterSpawnData spawn, bool preserveCombatVitals) =>
        Heroes.Hydrate(player, spawn, preserveCombatVitals);

    public bool TryChangePlayer(PlayerType playerType, int requestedSkinIndex) =>
        Swap.Try(playerType, requestedSkinIndex);

    /// <summary>
    /// If he stands here, he has at once what his breakthrough brings, and his friends are looked at anew.
    /// </summary>
    public void RefreshRaisedHero(PlayerType type)
    {
        if (ActivePlayer is { IsDie: false, ThisGrid: { } cell } hero && hero.playerType == type)
        {
            Direction facing = hero.Direction;
            HydrateAndPlace(hero, new CharacterSpawnData((int)type, cell.vector3Pos, ""), preserveCombatVitals: true);
            hero.Direction = facing;
        }
        SupportPassiveManager.Instance.RefreshActivePlayer();
    }

    public void RemovePlayer(Player player) => Heroes.Remove(player);

    /// <summary>At the beginning of a run.</summary>
    public static void ResetAllPlayersRunStartPassiveState() =>
        AllPlayers.ForEach(hero => hero.ResetRunStartPassiveState());

    public void DespawnAllPlayers()
    {
        foreach (Player hero in AllPlayers.ToArray())
            Heroes.Remove(hero);
    }

    /// <summary>The hero that the player has chosen plays next.</summary>
    public void SyncPlayerTypeFromSave() => currentPlayerType = SaveLoadDataManager.Instance.GetSavedPlayerType();

    void PlayerSpawned(Player player)
    {
        Heroes.Equip(player);
        MainCameraFollow?.FallowStart();
        MainCameraFollow?.SnapToTargetImmediate();
    }

    sealed class HeroList : List<Player>;
}
