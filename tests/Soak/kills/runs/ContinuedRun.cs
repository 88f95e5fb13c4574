/// <summary>Compares a run that goes on after a restart with what the disk had of it.</summary>
sealed class ContinuedRun(ActiveRunData disk, GameManager game, SaveLoadDataManager save)
{
    /// <summary>The first difference; null when all is as the disk had it.</summary>
    public string? Difference()
    {
        ActiveRunData run = save.ActiveRun;
        SaveLoadDataManager.RunRuntime now = save.Runtime;
        PlayerSave was = disk.player;
        int? floor = disk.progress.inSecretRoom
            ? disk.progress.currentFloorInStage // Beside it lies the secret room.
            : game.CurrentRoom?.roomData.floor;
        (string Before, string After)[] all =
        [
            (Place(disk, disk.progress), Place(run, save.Progress)),
            ($"{disk.progress.currentFloorInStage}", $"{floor}"),
            ($"{was.playerType}", $"{game.ActivePlayer?.playerType}"),
            Wounds(was),
            (Purse(disk.inventory), $"{now.inventory.gold} {now.inventory.keys} {now.inventory.pickaxes}"),
            (
                Board(was.bingoBoard3x3, was.cursedSlots3x3, was.bingoBoard, was.cursedSlots),
                Board(now.bingo3x3, now.cursedSlots3x3, now.bingo, now.cursedSlots)
            ),
            (Items(was.ownedBlessings), Items(now.blessings)),
            // A room that had just been entered may have made more offers since, so only those on the disk count.
            (Offers(disk.progress, disk.progress), Offers(save.Progress, disk.progress)),
            (Cards(disk.karmaOfferSnapshots), Cards(run.karmaOfferSnapshots.Take(disk.karmaOfferSnapshots.Count))),
        ];
        foreach ((string before, string after) in all)
            if (before != after)
                return $"the disk had\n{before}\nand there is\n{after}";
        return null;
    }

    static string Place(ActiveRunData run, ProgressSave progress) =>
        $"{run.runId} {run.runSeed} floor {progress.currentFloorInStage} secret {progress.inSecretRoom}";

    (string Before, string After) Wounds(PlayerSave was)
    {
        Player? hero = game.ActivePlayer;
        if (was.isDefeated)
            return ("dead", hero?.CurrentHp == 0 ? "dead" : "alive");
        // As long as a hero has never been hurt, the save has no number.
        return was.currentHp > 0
            ? ($"{was.currentHp} {was.currentShield}", $"{hero?.CurrentHp} {hero?.CurrentShield}")
            : ("whole", "whole");
    }

    static string Purse(RunInventory bag) =>
        $"{bag.gold + bag.karmaShopGrantGold} {bag.keys + bag.karmaShopGrantKeys} "
        + $"{bag.pickaxes + bag.karmaShopGrantPickaxes}";

    static string Board(string?[] small, bool[] smallCurses, string?[] large, bool[] largeCurses) =>
        $"{string.Join(",", small)} {string.Join(",", smallCurses)} {string.Join(",", large)} "
        + $"{string.Join(",", largeCurses)}";

    static string Items(IEnumerable<BlessSaveData> blessings) =>
        string.Join(" ", blessings.Select(one => one.itemId).Order());

    static string Cards(IEnumerable<KarmaOfferSnapshotData> offers) =>
        string.Join(" ", offers.Select(one => one.offerKey));

    /// <summary>The rooms with their altars, and of each altar as many offers as the disk knew.</summary>
    static string Offers(ProgressSave progress, ProgressSave known) =>
        string.Join(
            "\n",
            progress
                .rooms.OrderBy(room => room.floorIndex)
                .Select(room =>
                {
                    int count = known.rooms.Find(same => same.floorIndex == room.floorIndex)?.altarBlessOffers.Count
                        ?? 0;
                    IEnumerable<string> offers = room
                        .altarBlessOffers.Take(count)
                        .Select(offer => $"{offer.objectKey}:{offer.blessing?.itemId}:{offer.resolved}");
                    return $"{room.floorIndex} {room.prefabName} {room.altarSpawned} "
                        + $"{string.Join(",", room.consumedObjectKeys)} "
                        + $"{string.Join(",", room.pendingRewardObjectKeys)} {string.Join(",", offers)}";
                })
        );
}
