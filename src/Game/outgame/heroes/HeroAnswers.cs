using System.Reflection;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Writes the server's answers about heroes into the save. The answer to an older question never undoes what a newer
/// one has brought.
/// </summary>
public static class HeroAnswers
{
    const string HeroesBarrier = "heroes";

    /// <summary>Reads the heroes from the server. False without an answer.</summary>
    public static async Task<bool> Read(bool forceRefresh)
    {
        if (AuthRuntimeContext.Uid.Length == 0)
            return false;
        ServerAnswer<CharactersAuthorityResponse?> told = await BackendClient.Ask(
            BackendClients.Character.GetAuthorityAsync(forceRefresh, CancellationToken.None)
        );
        if (told.Granted is not { } answer)
            return false;
        Take(answer, told.Asked);
        return true;
    }

    /// <summary>What the answer leaves out stays as it is.</summary>
    /// <param name="asked">When the question was sent.</param>
    public static void Take(CharactersAuthorityResponse answer, ReadTicket asked)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        HashSet<string> unanswered = UntoldChanges.Unanswered;
        BackendCompatibilityDtos.CharacterFragmentSnapshotDto? fragments = null;
        if (answer.fragments is { } told)
        {
            fragments = new();
            foreach ((ItemIDType item, FieldInfo field) in HeroSnapshot.Fragments)
                field.SetValue(fragments, NowOf(item, (int)field.GetValue(told)!)); // All are counts.
        }
        List<BackendCompatibilityDtos.CharacterProgressDto>? heroes = null;
        // Each account has a hero, so an empty list only means that the answer doesn't include them.
        if (
            answer.characterProgress is { Count: > 0 } all
            && !RewardSettlement.IsProtectedFromRead(HeroesBarrier, asked)
        )
        {
            heroes = [.. all.Select(CopyOf)];
            RewardSettlement.MarkExact(HeroesBarrier);
        }
        save.ApplyCharacterAuthoritySnapshot(
            fragments,
            heroes,
            save: true,
            skinTicket: answer.fragments is null ? null : NowOf(ItemIDType.SkinTicket, answer.skinTicket)
        );

        // The server's count, with the changes that it hasn't heard of yet. While nobody knows whether it has counted a
        // change, the save's own count stays.
        int NowOf(ItemIDType item, int count)
        {
            string barrier = PersistentItemManager.BarrierOf(item);
            if (RewardSettlement.IsProtectedFromRead(barrier, asked) || unanswered.Contains($"{item}"))
                return AccountItems.CountOf(save.Server, item)!.Value; // Fragments and tickets lie in the bag.
            RewardSettlement.MarkExact(barrier);
            return UntoldChanges.AddTo(count, $"{item}");
        }
    }

    static BackendCompatibilityDtos.CharacterProgressDto CopyOf(CharacterProgressEntryFb hero) =>
        new()
        {
            type = hero.type,
            isUnlocked = hero.isUnlocked,
            breakthroughLevel = hero.breakthroughLevel,
            unlockedSkinIndices = hero.unlockedSkinIndices,
        };
}
