/*
 * Plays a number of days on a server in memory with a fake clock, and gathers in lines of text
 * what went wrong. In each turn of Play the honest bot and the liar enter, the clock moves, both
 * leave, and the liar tells his lies. At the end the bystander must own just what he began with,
 * and Compare holds the liar's goods against the most that the honest bot allows for. An empty
 * list means that nothing was found.
 */
using Microsoft.AspNetCore.TestHost;
using Microsoft.Extensions.Time.Testing;
using Server;

/// <summary>
/// An honest bot and a liar play through the same hours. Whatever the liar owns beyond the honest one is a mistake of
/// the server.
/// </summary>
static class Month
{
    static readonly TimeSpan _run = TimeSpan.FromSeconds(31),
        _rest = TimeSpan.FromMinutes(50);

    /// <param name="lies">How many the liar tells after each run.</param>
    /// <returns>What is wrong, and how much was played.</returns>
    public static async Task<(List<string> Wrong, int Runs, int Lies)> Play(
        Content content,
        int days,
        int lies,
        int seed
    )
    {
        // The game's days begin at this hour.
        var clock = new FakeTimeProvider(new(2026, 1, 1, 15, 0, 0, TimeSpan.Zero));
        // The server's warnings land here too, so a month with a warning counts as wrong even if
        // nobody gained by it.
        var wrong = new List<string>();
        await using GameServer server = await GameServer.Start(
            new()
            {
                Clock = clock,
                Content = content,
                Warn = (text, problem) => wrong.Add($"{text} {problem?.Message}"),
            },
            host => host.UseTestServer()
        );
        HonestBot honest = new(server.Host.GetTestClient(), 1, content),
            bystander = new(server.Host.GetTestClient(), 3, content);
        Liar liar = new(server.Host.GetTestClient(), 2, content, new Random(seed));
        HonestBot[] all = [honest, liar, bystander];
        foreach (HonestBot bot in all)
            await bot.Begin();
        Dictionary<string, long> before = await bystander.Own();
        DateTimeOffset end = clock.GetUtcNow().AddDays(days),
            nextDay = clock.GetUtcNow(),
            signedIn = clock.GetUtcNow();
        while (clock.GetUtcNow() + _rest < end)
        {
            // A proof lasts an hour. One that is at most 5 minutes old here is at most 55 old
            // after a rest of 50, so leaving and lying still pass with it.
            if (clock.GetUtcNow() - signedIn > TimeSpan.FromMinutes(5))
            {
                foreach (HonestBot bot in all)
                    await bot.SignIn();
                signedIn = clock.GetUtcNow();
            }
            if (clock.GetUtcNow() >= nextDay)
            {
                await honest.BeginDay();
                await liar.BeginDay();
                // Counts on from the last border and not from now, so a turn that begins late
                // doesn't shift the days after it.
                nextDay = nextDay.AddDays(1);
            }
            bool honestPlays = await honest.Enter(),
                liarPlays = await liar.Enter();
            // Both have entered by now, so the same time passes for both. The long rest comes only
            // when neither could play.
            clock.Advance(honestPlays || liarPlays ? _run : _rest);
            await honest.Leave();
            await liar.Leave();
            for (int i = 0; i < lies; i++)
                await liar.Lie();
        }
        foreach (HonestBot bot in all)
        {
            await bot.SignIn();
            await bot.TellFinds();
        }
        wrong.AddRange(await Compare(honest, liar));
        foreach ((string what, long count) in await bystander.Own())
            if (count != before[what])
                wrong.Add($"Somebody else has {count} {what} in place of {before[what]}.");
        return (wrong, honest.Runs.Count, liar.Lies);
    }

    static async Task<List<string>> Compare(HonestBot honest, Liar liar)
    {
        List<string> wrong =
        [
            .. honest.Refusals.Distinct().Select(static refusal => $"The honest bot was refused: {refusal}"),
        ];
        // Only a surplus is wrong: the liar may own less than the honest bot.
        foreach ((string what, long count) in await liar.Own())
            if (count > honest.Most(what))
                wrong.Add($"The liar has {count} {what}, and an honest player at most {honest.Most(what)}.");
        return wrong;
    }
}
