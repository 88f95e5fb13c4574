/*
 * Promotes a stone in two steps: TryLift shows the result here as an unconfirmed change, then Lift
 * asks the server and reports whether the stone was lifted there. The caller passes the same
 * option to both, such as one from TryRollOption. Restore takes the change back with the snapshot
 * that TryLift handed out; Lift doesn't call it. The three methods find the change by the name
 * that NameOf makes from the stone's id.
 */
using Engine;

/// <summary>Lifts stones that were rolled often enough to the next rarity.</summary>
public sealed class StonePromotions(OwnedStones stones, StoneLine line)
{
    const string NoName = "ERR_INSTANCE_ID",
        Busy = "ERR_STONE_SETTINGS_PENDING";

    /// <summary>The new option is rolled for the stone's next rarity.</summary>
    public static bool TryRollOption(StoneInstance stone, out StoneSubOption option)
    {
        // Needed because a stone that isn't ready skips TryRoll, which would otherwise set the
        // option.
        option = default;
        return StonePromoteProgress.IsPromoteReady(stone)
            && StoneRerolls.TryRoll(StonePromotion.Of(stone.CurrentRarity).Next, out option);
    }

    /// <summary>The stone is shown in its next rarity at once, before the server has heard of it.</summary>
    public bool TryLift(string id, StoneSubOption option, out StonePromoteSnapshot? previous)
    {
        previous = null;
        if (stones.Find(id) is not { } stone || !StonePromoteProgress.IsPromoteReady(stone))
            return false;
        ItemRarity next = StonePromotion.Of(stone.CurrentRarity).Next;
        int itemId = StonePromoteProgress.GetItemIdForRarity(next);
        if (StoneManager.ResolveStoneItem(itemId) is not { } item)
        {
            Log.Warning($"[StoneManager] Promote next StoneItem missing itemId={itemId}");
            return false;
        }
        // Must come before ApplyPromoteLocal, which changes this same stone. The snapshot copies
        // the option list, so it keeps the old options.
        previous = StonePromoteSnapshot.Of(stone);
        stone.ApplyPromoteLocal(item, next, option);
        var lifted = StonePromoteSnapshot.Of(stone);
        // Finds the stone by id each time and writes the finished state instead of promoting
        // again, so running it twice gives the same stone as running it once.
        stones.Unconfirmed.Make(
            () =>
            {
                if (stones.Find(id) is not { } own)
                    return;
                lifted.Restore(own);
                own.ClearOptionLocks();
            },
            NameOf(id)
        );
        stones.Tell(stone);
        return true;
    }

    public void Restore(string id, StonePromoteSnapshot? previous)
    {
        if (string.IsNullOrEmpty(id) || previous is null)
            return;
        // Comes before the lookup, so the change is dropped even when the stone is no longer
        // owned.
        stones.Unconfirmed.Forget(NameOf(id));
        if (stones.Find(id) is not { } stone)
            return;
        previous.Restore(stone);
        stones.Tell(stone);
    }

    /// <returns>Whether the server has lifted it too.</returns>
    public async Task<bool> Lift(string id, StoneSubOption option, Action<string>? onError)
    {
        if (string.IsNullOrEmpty(id))
        {
            onError?.Invoke(NoName);
            return false;
        }
        if (!await line.Finish())
        {
            onError?.Invoke(Busy);
            return false;
        }
        return await line.InTurn(async () =>
        {
            // What was shown must be noted before Settle, to compare it with the stone afterwards.
            // Without an unconfirmed change it is null, and only the answer to the request counts.
            StonePromoteSnapshot? wanted =
                stones.Unconfirmed.Has(NameOf(id)) && stones.Find(id) is { } shown
                    ? StonePromoteSnapshot.Of(shown)
                    : null;
            return await stones.Unconfirmed.Settle(NameOf(id), () =>
                    StoneService.PromoteAsync(id, StoneEntries.ToServer(option), onError)
                )
                // The server may have lifted the stone all the same, if only its answer was lost.
                || (wanted is not null && stones.Find(id) is { } stone && IsAsWanted(stone, wanted));
        });
    }

    static string NameOf(string id) => "lift " + id;

    static bool IsAsWanted(StoneInstance stone, StonePromoteSnapshot wanted) =>
        stone.Data.itemID == wanted.Data.itemID
        && stone.CurrentRarity == wanted.Rarity
        && stone.RerollCount == wanted.RerollCount
        && StoneRerolls.AreSame(stone.SubOptions, wanted.SubOptions);
}
