/*
 * Each tutorial endpoint hands Learn a small function that picks one flag in the account's stored
 * SaveSnapshotTutorialFlags, and Learn does the rest. Flags only ever go from false to true here.
 * The answer carries the journey's tag, which is the same version that other progress changes
 * raise.
 */
namespace Server;

/// <summary>Notes which tutorials the player has finished, so that no other device shows them again.</summary>
static class Lessons
{
    [Function("tutorialSetDone")]
    static TutorialSetDoneResponse Dungeon(Account account) =>
        Learn(account, static flags => ref flags.dungeonTutorialDone);

    [Function("tutorialSetCampDone")]
    static TutorialSetDoneResponse Camp(Account account) => Learn(account, static flags => ref flags.campTutorialDone);

    [Function("tutorialSetDeathStarted")]
    static TutorialSetDoneResponse DeathStarted(Account account) =>
        Learn(account, static flags => ref flags.deathTutorialStarted);

    [Function("tutorialSetDeathDone")]
    static TutorialSetDoneResponse Death(Account account) =>
        Learn(account, static flags => ref flags.deathTutorialDone);

    [Function("tutorialSetCampWakeUpDone")]
    static TutorialSetDoneResponse CampWakeUp(Account account)
    {
        // The letter goes out before Learn looks at the flag, so this call also happens when the
        // request is repeated.
        Mailbox.Send(account, EarnedMail.LessonsLetter);
        return Learn(account, static flags => ref flags.campWakeUpTutorialDone);
    }

    [Function("tutorialSetHeroPickUpDone")]
    static TutorialSetDoneResponse HeroPickUp(Account account) =>
        Learn(account, static flags => ref flags.heroPickUpTutorialDone);

    [Function("tutorialSetAstraContentUnlockDone")]
    static TutorialSetDoneResponse Astra(Account account) =>
        Learn(account, static flags => ref flags.astraContentUnlockTutorialDone);

    [Function("tutorialSetKarmaDone")]
    static TutorialSetDoneResponse Karma(Account account) =>
        Learn(account, static flags => ref flags.karmaTutorialDone);

    /// <summary>
    /// Returns a reference rather than a value, so that Learn can both read the chosen flag and
    /// write it in place.
    /// </summary>
    delegate ref bool Lesson(SaveSnapshotTutorialFlags flags);

    static TutorialSetDoneResponse Learn(Account account, Lesson lesson)
    {
        Journey journey = Journey.Of(account);
        ref bool isLearnt = ref lesson(account.Get<SaveSnapshotTutorialFlags>());
        // This has to be read before the flag is set below. At version 7, a first report answers
        // with tag 8 and changed = true; a repeat leaves the version alone and answers with tag 8
        // and changed = false.
        bool isNews = !isLearnt;
        if (isNews)
            journey.version++;
        isLearnt = true;
        return new()
        {
            ok = true,
            etag = journey.Tag,
            changed = isNews,
        };
    }
}
