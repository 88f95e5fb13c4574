/*
 * Plays each treasure on a disk that keeps its power, then on one whose power is cut one to three
 * times, and compares what the hero has in the end as plain text. Each attempt goes through Play,
 * which builds a room on the given disk, acts for a fixed time and returns that text. The disk
 * carries the hero's progress from one attempt to the next, so Run restarts it after each cut
 * before it plays on.
 */
using Engine;

/// <summary>
/// A hero opens chests and uses altars while the power fails at random moments. In the end he must have exactly what he
/// would have without power cuts.
/// </summary>
static class TreasureStops
{
    const int Runs = 8,
        MostStops = 3;
    const float VisitSeconds = 6;

    static readonly IReadOnlyList<string> _treasures = ["chest", "golden-chest", "special-chest", "altar"];

    [Trial(
        "--treasures",
        "cuts the power while a hero opens chests and altars, and checks that he has what he would have without that"
    )]
    public static int Run(int treasures = 4)
    {
        var chance = new Random(29);
        var undisturbed = new Dictionary<(string, int), string>();
        int stopped = 0;
        List<string> wrong = [];
        for (int opened = 0; opened < treasures; opened++)
        {
            string treasure = _treasures[opened % _treasures.Count];
            // The run changes after each round of treasures: openings 0 to 3 use run 0, 4 to 7 use
            // run 1, and opening 32 is back at run 0, whose undisturbed result is then already
            // known.
            int run = opened / _treasures.Count % Runs;
            if (!undisturbed.TryGetValue((treasure, run), out string? expected))
                undisturbed[(treasure, run)] = expected = Play(treasure, run, new ForgetfulFiles(), isNew: true);
            var disk = new ForgetfulFiles();
            bool isNew = true;
            for (int stop = chance.Next(1, MostStops + 1); stop > 0; stop--, stopped++)
            {
                Play(treasure, run, new Plug(disk), isNew, chance.NextSingle() * VisitSeconds);
                disk.Restart(chance);
                // Without a save on the restarted disk, the next attempt must begin a new run and
                // hand out the keys again. Otherwise they come from the save.
                isNew = !disk.Has(SaveLoadDataManager.FileName);
            }
            string found = Play(treasure, run, disk, isNew);
            if (found != expected)
                wrong.Add($"{treasure} of run {run}: {found} in place of {expected}");
        }
        Trials.Tell(
            new
            {
                treasures,
                stops = stopped,
                wrong,
            }
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>Takes everything, and returns what the hero has then.</summary>
    /// <param name="powerSeconds">When the disk stops: what happens later is lost.</param>
    static string Play(string treasure, int run, IFiles disk, bool isNew, float powerSeconds = float.PositiveInfinity)
    {
        using var room = new RunRoom(disk, isNew, run: $"run {run}");
        if (isNew)
            room.Save.Runtime.inventory.keys = 3;
        room.Place<GridFeature>(treasure, 4, 2);
        // From now on the disk has this run, so a later game continues it.
        if (isNew)
            room.Driver.FinishSaving();
        double begun = room.Driver.Game.Clock.RealTime;
        room.Driver.Game.StepBegins += () =>
        {
            // Pulling the plug doesn't end the visit: the loop below goes on for its full time.
            // Undisturbed and final attempts get no Plug, so they keep their power.
            if (disk is Plug plug && room.Driver.Game.Clock.RealTime > begun + powerSeconds)
                plug.IsPulled = true;
        };
        room.Enter();
        for (double end = begun + VisitSeconds; room.Driver.Game.Clock.RealTime < end; )
            if (room.Board.IsOpen)
                room.Lay(4);
            else
                room.Driver.Press(Key.W, 0.1f);
        IEnumerable<string> blessings = room.Hero.currentPlayerBlesses.MyArtifacts.Values.Select(blessing =>
            $"{blessing.BaseData.Name} {blessing.InstanceID}"
        );
        SaveLoadDataManager.InventoryRuntime bag = room.Save.Runtime.inventory;
        // The texts must match exactly, so the order of the bag and of the blessings counts. Names
        // on the floor are sorted, so there the order doesn't matter.
        return $"{bag.keys} keys, {bag.gold} gold, {bag.pickaxes} pickaxes, "
            + $"[{string.Join(' ', bag.items.Select(item => $"{item.itemId}x{item.quantity}"))}], on the floor "
            + $"[{string.Join(' ', room.Room.SpawnedTrackedItems.Select(item => item.thisItemData?.Name).Order())}"
            + $"], [{string.Join(", ", blessings)}]";
    }
}
