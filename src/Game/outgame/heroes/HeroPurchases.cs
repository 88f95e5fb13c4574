using OutGame.Backend;

/// <summary>
/// Buys heroes, their breakthroughs and their looks. Each of them can be had only once, and the key of the request
/// names it. So the server takes the price once, however often it is asked.
/// </summary>
static class HeroPurchases
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public static CharactersTypeRequest Winning(PlayerType hero) =>
        new() { characterType = (int)hero, idempotencyKey = $"win:{hero}" };

    /// <param name="level">The hero's breakthroughs before this one.</param>
    public static CharactersTypeRequest Raising(PlayerType hero, int level) =>
        new() { characterType = (int)hero, idempotencyKey = $"raise:{hero}:{level}" };

    public static CharactersPurchaseSkinRequest Dressing(PlayerType hero, int skin) =>
        new()
        {
            characterType = (int)hero,
            skinIndex = skin,
            idempotencyKey = $"skin:{hero}:{skin}",
        };

    public static Task<CharactersAuthorityResponse> Win(CharactersTypeRequest asked, CancellationToken ct) =>
        CheatManager.HasLocalCharacterCheatOverride
            ? Task.FromResult(
                new CharactersAuthorityResponse { ok = LocalHeroes.TryWin((PlayerType)asked.characterType) }
            )
            : Pay(
                () => BackendClients.Character.UnlockAsync(asked, ct),
                () => Of(asked.characterType).isUnlocked ? 1 : 0
            );

    public static Task<CharactersAuthorityResponse> Raise(CharactersTypeRequest asked, CancellationToken ct) =>
        CheatManager.HasLocalCharacterCheatOverride
            ? Task.FromResult(
                new CharactersAuthorityResponse { ok = LocalHeroes.TryRaise((PlayerType)asked.characterType) }
            )
            : Pay(
                () => BackendClients.Character.BreakthroughAsync(asked, ct),
                () => Of(asked.characterType).breakthroughLevel
            );

    /// <summary>Reads the heroes first: tickets or the look itself may have come on another device.</summary>
    public static async Task<CharactersAuthorityResponse> Dress(
        CharactersPurchaseSkinRequest asked,
        CancellationToken ct
    )
    {
        if (!await HeroAnswers.Read(forceRefresh: true))
            throw new BackendCallException("gameCharactersGetAuthority", 0, "The heroes can't be read.");
        if (Of(asked.characterType).unlockedSkinIndices.Contains(asked.skinIndex))
            return new() { ok = true };
        return await Pay(
            () => BackendClients.Character.PurchaseSkinAsync(asked, ct),
            () => Of(asked.characterType).unlockedSkinIndices.Count
        );
    }

    /// <summary>
    /// Pays with a ticket that is good for this look only. Each try has a key of its own, since the server takes no
    /// ticket for a look that the player has.
    /// </summary>
    public static Task<CharactersAuthorityResponse> Redeem(LookTicket ticket, CancellationToken ct)
    {
        string name = AccountItems.NameInBag(ticket.ticket)!; // All tickets lie in the bag.
        var asked = new CharactersUnlockSkinWithTicketRequest
        {
            characterType = (int)ticket.hero,
            skinIndex = ticket.look,
            ticketItemId = name,
            idempotencyKey = $"skin_{name}:{PurseCalls.NewKey}",
        };
        return Pay(
            () => BackendClients.Character.UnlockSkinWithTicketAsync(asked, ct),
            () => Of(asked.characterType).unlockedSkinIndices.Count
        );
    }

    /// <param name="reached">Gives a number that grows when the purchase is granted.</param>
    static async Task<CharactersAuthorityResponse> Pay(Func<Task<CharactersAuthorityResponse>> call, Func<int> reached)
    {
        int before = reached();
        ServerAnswer<CharactersAuthorityResponse> answer = await BackendClient.Ask(call());
        if (answer.Granted is { } granted)
        {
            HeroAnswers.Take(granted, answer.Asked);
            // If a later question was answered first, the heroes in this answer were ignored. The newer ones may lack
            // the purchase, so they are read again.
            if (reached() <= before)
                RewardSettlement.RecoverAuthority(RewardSettlement.Domain.Character);
        }
        // The server may have taken the price although its answer was lost. Then its heroes show the purchase.
        else if (answer.IsUnanswered && await HeroAnswers.Read(forceRefresh: true) && reached() > before)
            return new() { ok = true };
        return answer.OrFail();
    }

    static CharacterProgressSave Of(int hero) => Save.GetCharacterProgress((PlayerType)hero);
}
