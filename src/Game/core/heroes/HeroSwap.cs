using System.Numerics;
using Engine;

/// <summary>Puts another hero, or another skin, in place of the one that is played.</summary>
public sealed class HeroSwap(GameManager game)
{
    /// <summary>False when nothing has changed: then the hero stands there as before, with all that was his.</summary>
    /// <param name="requestedSkin">-1 for the one that the player chose.</param>
    public bool Try(PlayerType type, int requestedSkin)
    {
        if (HeroTemplates.Of(type, requestedSkin) is not { } template)
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Player? old = game.ActivePlayer;
        PlayerType previous = game.currentPlayerType;
        if (old is not null && type == previous && HeroTemplates.IsMadeFrom(old, template))
            return false;
        // Known before anything is taken away.
        if (Place(old) is not { } place)
            return false;
        Direction facing = old?.Direction ?? Direction.Down;
        var goals = old?.exitDirectionGuide?.Goals ?? default;
        SaveLoadDataManager.RunRuntime run = save.Runtime;
        var loadout = (run.player1, run.blessings, run.acquiredKarmaCards, run.bingo, run.bingo3x3);
        if (old is not null)
            game.Heroes.Remove(old);
        TakeLoadout(save);
        if (!Bring(type, requestedSkin, place, facing, goals))
        {
            run.player1 = loadout.player1;
            run.blessings = loadout.blessings;
            run.acquiredKarmaCards = loadout.acquiredKarmaCards;
            run.bingo = loadout.bingo;
            run.bingo3x3 = loadout.bingo3x3;
            if (old is not null)
                Bring(previous, -1, place, facing, goals);
            else
                game.currentPlayerType = previous;
            return false;
        }
        if (save.CurrentGameMode != GameModeType.BorderBlockade)
            save.ApplySelectedPlayerType(type);
        save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
        return true;
    }

    /// <param name="goals">Where the arrows led the hero before him.</param>
    bool Bring(
        PlayerType type,
        int requestedSkin,
        Vector3 place,
        Direction facing,
        (SceneObject? Elevator, SceneObject? Blessing) goals
    )
    {
        game.currentPlayerType = type;
        game.SpawnPlayerAt(new CharacterSpawnData((int)type, place, ""), requestedSkin);
        if (game.ActivePlayer is not { } hero)
            return false;
        hero.Direction = facing;
        hero.exitDirectionGuide?.Goals = goals;
        return true;
    }

    /// <summary>Where the old hero stands; without one where the room lets heroes begin.</summary>
    Vector3? Place(Player? old)
    {
        if (
            game.CurrentRoom?.TryGetBorderBlockadePartyRespawnPosition(out Vector3 known) == true
            && HeroPlaces.Near(known, old) is { } cell
        )
            return cell.vector3Pos;
        return WantedPlace(old) is { } place ? HeroPlaces.Near(place, old)?.vector3Pos : null;
    }

    Vector3? WantedPlace(Player? old)
    {
        if (old is not null)
            return old.ThisGrid?.vector3Pos ?? new(old.Object.Position, 0);
        RoomController? room = game.CurrentRoom
            ?? StageManager.Instance.GetRoom(0)?.instantiatedRoom?.Get<RoomController>();
        return room?.GetPlayerSpawnData(0)?.SpawnPos;
    }

    /// <summary>
    /// The next hero begins with full health. What a run has given belongs to the hero who won it; what the camp has
    /// prepared is for whoever sets out.
    /// </summary>
    void TakeLoadout(SaveLoadDataManager save)
    {
        SaveLoadDataManager.RunRuntime run = save.Runtime;
        run.player1 = new()
        {
            playerType = run.player1.playerType,
            isReviveUsed = run.player1.isReviveUsed,
            isPassiveReviveUsed = run.player1.isPassiveReviveUsed,
        };
        if (game.CurrentState == GameManager.GameState.Camp || save.CurrentGameMode == GameModeType.BorderBlockade)
            return;
        KarmaManager.Instance.CleanUpAppliedEffects();
        run.blessings = [];
        run.acquiredKarmaCards = [];
        run.bingo = new string?[BoardSize.LargeSlots];
        run.bingo3x3 = new string?[BoardSize.SmallSlots];
    }
}
