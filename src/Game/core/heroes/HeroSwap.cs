using System.Numerics;
using Engine;

/// <summary>Puts another hero, or another skin, in place of the one that is played.</summary>
public sealed class HeroSwap(GameManager game)
{
    bool IsParty => game.Mode is { HasParty: true };

    /// <summary>
    /// False when that hero is played already or can't come. Then the old one stands there as before, with all that he
    /// had.
    /// </summary>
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
        // Looked for first, since nothing may be taken away if there is no place.
        if (Place(old) is not { } place)
            return false;
        Direction facing = old?.Direction ?? Direction.Down;
        var goals = old?.exitDirectionGuide.Goals ?? default;
        SaveLoadDataManager.RunRuntime run = save.Runtime;
        Loadout before = Loadout.Of(run);
        if (old is not null)
            game.Heroes.Remove(old);
        TakeAway(save);
        if (!Bring(type, requestedSkin, place, facing, goals))
        {
            before.PutBack(run);
            if (old is not null)
                Bring(previous, -1, place, facing, goals);
            else
                game.currentPlayerType = previous;
            return false;
        }
        if (!IsParty)
            save.ApplySelectedPlayerType(type);
        save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
        return true;
    }

    /// <param name="goals">Where the arrows at his feet point to, as they did for the hero before him.</param>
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
        hero.exitDirectionGuide.Goals = goals;
        return true;
    }

    /// <summary>A free cell for the new hero; null when there is none.</summary>
    Vector3? Place(Player? old)
    {
        if (
            game.CurrentRoom?.TryGetBorderBlockadePartyRespawnPosition(out Vector3 known) == true
            && HeroPlaces.Near(known, old) is { } cell
        )
            return cell.vector3Pos;
        return WantedPlace(old) is { } place ? HeroPlaces.Near(place, old)?.vector3Pos : null;
    }

    /// <summary>Where the old hero stands. If there is none, where heroes enter the room.</summary>
    Vector3? WantedPlace(Player? old)
    {
        if (old is not null)
            return old.ThisGrid?.vector3Pos ?? new(old.Object.Position, 0);
        RoomController? room = game.CurrentRoom
            ?? StageManager.Instance.GetRoom(0)?.instantiatedRoom?.Get<RoomController>();
        return room?.GetPlayerSpawnData(0)?.SpawnPos;
    }

    /// <summary>
    /// Makes the next hero begin with full health, and in a run without the blessings and cards that the old hero has
    /// won. Those that were prepared in the camp are for any hero, so they stay.
    /// </summary>
    void TakeAway(SaveLoadDataManager save)
    {
        SaveLoadDataManager.RunRuntime run = save.Runtime;
        run.player1 = new()
        {
            playerType = run.player1.playerType,
            isReviveUsed = run.player1.isReviveUsed,
            isPassiveReviveUsed = run.player1.isPassiveReviveUsed,
        };
        if (game.CurrentState == GameManager.GameState.Camp || IsParty)
            return;
        KarmaManager.Instance.CleanUpAppliedEffects();
        run.blessings = [];
        run.acquiredKarmaCards = [];
        run.bingo = new string?[BoardSize.LargeSlots];
        run.bingo3x3 = new string?[BoardSize.SmallSlots];
    }

    /// <summary>
    /// What the run keeps of the hero who plays. All that <see cref="TakeAway"/> changes must be in here, or it is lost
    /// when the next hero can't come.
    /// </summary>
    readonly record struct Loadout(
        SaveLoadDataManager.PlayerRuntime Hero,
        List<BlessSaveData> Blessings,
        List<KarmaCardSaveData> Cards,
        string?[] LargeBoard,
        string?[] SmallBoard
    )
    {
        public static Loadout Of(SaveLoadDataManager.RunRuntime run) =>
            new(run.player1, run.blessings, run.acquiredKarmaCards, run.bingo, run.bingo3x3);

        public void PutBack(SaveLoadDataManager.RunRuntime run)
        {
            run.player1 = Hero;
            run.blessings = Blessings;
            run.acquiredKarmaCards = Cards;
            run.bingo = LargeBoard;
            run.bingo3x3 = SmallBoard;
        }
    }
}
