using OutGame.Backend;

/// <summary>A server whose first letter brings other things, for tests of what they buy.</summary>
public static class WelcomeGifts
{
    public static OwnServer Server(params List<Gift> gifts) => new(content: SteadyContent.Read(gifts));

    /// <summary>Takes what the letter brings. The player must have signed in.</summary>
    public static void Take(GameDriver driver)
    {
        var mail = new FirebaseMailBackendClient();
        string letter = driver.Ask(mail.ListMailboxAsync).entries[0].mailId;
        MailClaimResponse taken = driver.Ask(ct =>
            mail.ClaimMailAsync(new() { mailId = letter, idempotencyKey = "welcome" }, ct)
        );
        if (!taken.ok)
            throw new InvalidOperationException($"The letter was refused: {taken.error}");
        if (!driver.Ask(static _ => HeroAnswers.Read(forceRefresh: true)))
            throw new InvalidOperationException("The heroes couldn't be read after the letter.");
    }
}
