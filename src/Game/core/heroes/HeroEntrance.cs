using System.Numerics;
using Engine;

/// <summary>Brings heroes into rooms and takes them away. The first one is the one that is played.</summary>
public sealed class HeroEntrance(GameManager game)
{
    /// <summary>Makes a new hero, with the health, blessings and cards of the run.</summary>
    public void Spawn(CharacterSpawnData spawn, int requestedSkin)
    {
        if (HeroTemplates.Of(game.currentPlayerType, requestedSkin) is not { } template)
            return;
        if (HeroPlaces.Near(spawn.SpawnPos) is not { } cell)
        {
            Log.Warning(
                $"[Spawn] No valid spawn grid found. preferredPos={spawn.SpawnPos}, "
                    + $"context={GridRepository.Instance.ActiveContext}"
            );
            return;
        }
        SceneObject body = Pool.Get(template, Character.PlaceOf(cell));
        Player hero = body.Need<Player>();
        hero.PlayerInitializeFromRuntime(cell, preserveCombatVitals: false);
        if (!hero.RuntimeInitializationSucceeded)
        {
            Log.Warning(
                $"[Spawn] Player initialization failed. player={hero}, grid={cell}, "
                    + $"context={GridRepository.Instance.ActiveContext}"
            );
            Pool.Return(body);
            return;
        }
        GameManager.AllPlayers.Add(hero);
        EventManager.TellEach(EventManager.Instance.OnPlayerSpawned, hero);
    }

    /// <summary>Brings the hero into another room, just as he is.</summary>
    public void Relocate(Player hero, CharacterSpawnData spawn)
    {
        if (Find(hero, spawn.SpawnPos) is not { } cell)
            return;
        EndMove(hero);
        hero.TeleportToGrid(cell);
        hero.ResetColorInstant();
    }

    /// <summary>Puts the hero there and sets him up anew from what the run holds.</summary>
    /// <param name="preserveCombatVitals">
    /// Keeps the health, shield and energy that he has now, since the run may hold older ones.
    /// </param>
    public void Hydrate(Player hero, CharacterSpawnData spawn, bool preserveCombatVitals)
    {
        if (Find(hero, spawn.SpawnPos) is not { } cell)
            return;
        int hp = hero.CurrentHp;
        int shield = hero.CurrentShield;
        int clampedHp = hero.HealthSystem.BingoClampedHp;
        int energy = hero.CurrentEnergy;
        if (preserveCombatVitals)
            RunKeeper.CopyVitals(hero);
        EndMove(hero);
        hero.GridClear();
        hero.PlayerInitializeFromRuntime(cell, preserveCombatVitals);
        hero.ResetColorInstant();
        Equip(hero);
        if (!preserveCombatVitals)
            return;
        hero.HealthSystem.SetCurrentHealth(hp, shield, clampedHp);
        hero.HealthSystem.SyncMaxHpBaseline();
        hero.NotifyEnergyChanged(energy);
    }

    /// <summary>Gives the hero what it has won in this run.</summary>
    public void Equip(Player hero) => hero.HealthSystem.RestoreSaved(() => GiveBack(hero));

    /// <summary>
    /// Takes the hero away for good. His body isn't used again, since attacks that a breakthrough has replaced don't
    /// come back.
    /// </summary>
    public void Remove(Player hero)
    {
        EventManager.TellEach(EventManager.Instance.OnPlayerDespawned, hero);
        GameManager.AllPlayers.Remove(hero);
        EndMove(hero);
        hero.GridClear();
        hero.Object.Destroy();
    }

    public void RemoveAll()
    {
        foreach (Player hero in GameManager.AllPlayers.ToArray())
            Remove(hero);
    }

    /// <summary>
    /// Called after a hero's breakthrough. If he is the one in play, he gets at once what it brings. What other heroes
    /// add to the one in play is counted anew, too.
    /// </summary>
    public void RefreshRaised(PlayerType type)
    {
        if (game.ActivePlayer is { IsDie: false, ThisGrid: { } cell } hero && hero.playerType == type)
        {
            Direction facing = hero.Direction;
            Hydrate(hero, new CharacterSpawnData((int)type, cell.vector3Pos, ""), preserveCombatVitals: true);
            hero.Direction = facing;
        }
        SupportPassiveManager.Instance.RefreshActivePlayer();
    }

    void GiveBack(Player hero)
    {
        BingoManager.Instance.Initialize(hero);
        BlessManager.Instance.LoadFromRuntime(hero);
        BingoManager.Instance.LoadFromRuntime(hero);
        KarmaManager.Instance.LoadFromRuntime(hero);
        EquipmentManager.Instance.RefreshActivePlayerEquipmentEffects();
        SaveLoadDataManager.Instance.ReapplyConsumableMaxHpBonus(hero);
        game.RefreshRecommendedPowerDamageReduction(hero, SaveLoadDataManager.Instance.CurrentStage);
        hero.CompletePendingBingoHealthRestore();
    }

    static Grid? Find(Player hero, Vector3 place)
    {
        Grid? cell = HeroPlaces.Near(place, hero);
        if (cell is null)
            Log.Warning(
                $"[Spawn] RelocatePlayer failed: no valid grid. player={hero}, spawnPos={place}, "
                    + $"context={GridRepository.Instance.ActiveContext}"
            );
        return cell;
    }

    /// <summary>
    /// Ends a step or dash. Otherwise the cell that the hero was going to would stay reserved, and a dash would pull
    /// him back.
    /// </summary>
    static void EndMove(Player hero)
    {
        hero.CancelCurrentActionAndIdle(false, true);
        hero.SettleMove();
    }
}
