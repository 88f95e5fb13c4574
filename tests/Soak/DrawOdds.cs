/*
 * Draws equipment and hero fragments, ten at a time, as one signed-in player of a running
 * GameServer, and tallies what comes in dictionaries from name to count. Afterwards it turns the
 * tallies into percentages and holds them against the SummonOdds table, against the odds page of
 * the same server, and against even chances for slots and heroes. The largest deviation, the
 * longest wait for an S-rank and the number of heroes met decide the exit code.
 */
using System.Globalization;
using System.Net;
using System.Text.Json;
using System.Text.RegularExpressions;
using Server;

/// <summary>What the server really draws, beside what its page promises.</summary>
static class DrawOdds
{
    const int AtOnce = 10,
        Emptied = 200;

    [Trial(
        "--draw-odds",
        "draws so many pieces and fragments on the server, and compares them with its table and with the "
            + "page that players read"
    )]
    public static async Task<int> Run(int draws = 10_000)
    {
        Content content = ServerContent.Read();
        // Each round asks for ten pieces and ten fragments, hence twice the draws. It has to be
        // set before the player signs in, since it is what a new account starts with.
        content.Get<Economy>(Economy.ResourceName).newAccount["CrystalStone"] = 2 * draws;
        SummonOdds odds = content.Get<SummonOdds>(SummonOdds.ResourceName);
        await using GameServer server = await GameServer.Start(new() { Content = content, IsForDevelopers = true });
        using var http = new HttpClient { BaseAddress = server.Address };
        TestPlayer player = await TestPlayer.SignIn(http);
        // Five times as far off as half of all draws are with even chances.
        double allowed = 5 * 50 / Math.Sqrt(draws);
        Dictionary<string, int> pieces = [],
            slots = [],
            fragments = [],
            heroes = [];
        (int drawn, int waited, int longestWait, int sure) = (0, 0, 0, 0);
        while (drawn < draws)
        {
            foreach (
                GachaResultEntryFb piece in (
                    await player.Ask<GachaRollResponse>(
                        "gachaRoll",
                        new GachaRollRequest { count = AtOnce, category = "All" }
                    )
                ).results
            )
            {
                (ItemRarity rarity, bool isBest) = (
                    (ItemRarity)piece.rarity,
                    piece is { isSRank: true, rarity: (int)ItemRarity.Unique }
                );
                // The wait includes this piece: an S-rank after nine others makes 10.
                longestWait = Math.Max(longestWait, ++waited);
                // An S-rank of any rarity ends the wait, but only a Unique one is tallied as
                // "S-rank"; another goes under its rarity.
                if (piece.isSRank)
                    waited = 0;
                // What is sure comes besides what the table says.
                if (++drawn % odds.sureAfter == 0)
                    sure++;
                else
                    Count(pieces, isBest ? "S-rank" : $"{rarity}");
                // The sure pieces count here too, as they are left out of the rarities only.
                Count(slots, $"{EquipmentKind.Of(piece.itemId).Slot}");
            }
            foreach (
                GachaCharacterResultEntryFb fragment in (
                    await player.Ask<GachaCharacterRollResponse>(
                        "gameGachaRollCharacter",
                        new GachaCharacterRollRequest { count = AtOnce }
                    )
                ).results
            )
            {
                Count(fragments, $"{fragment.amount}");
                Count(heroes, fragment.fragmentKey);
            }
            // The count grows by tens and so meets 200, 400 and so on exactly. With 30 at once it
            // would first do so at 600.
            if (drawn % Emptied == 0)
                await player.Ask<EquipmentMutationResponse>("equipmentReset", new EquipmentResetRequest());
        }
        string page = WebUtility.HtmlDecode(await http.GetStringAsync("/odds?language=en"));
        // Takes the cells of the first matching row, which must lie on one line, and cuts the four
        // characters of "<td>" off each. A dash stands for 0. Without a match the list is empty,
        // and Max throws further down.
        double[] promised =
        [
            .. Regex
                .Match(page, "<tr><th>[^<]*</th>(<td>.*?)</tr>") // What is drawn comes first.
                .Groups[1]
                .Value.Split("</td>", StringSplitOptions.RemoveEmptyEntries)
                .Select(static cell => cell[4..] == "–" ? 0 : double.Parse(cell[4..], CultureInfo.InvariantCulture)),
        ];
        // Must keep the order of the page's cells, since the two are compared by index. Each name
        // but "S-rank" must also be an ItemRarity.
        string[] columns = ["Common", "Uncommon", "Rare", "Unique", "S-rank", "Legend"];
        double[] found = [.. columns.Select(column => Of100(pieces, column))];
        // The table's share of Unique includes the S-ranks, which are tallied apart: with 5 for
        // Unique and 1 for S-rank, 4 are expected as plain Unique.
        double offTable = columns
            .Select(
                (column, i) =>
                    Math.Abs(
                        found[i]
                            - (
                                column == "S-rank"
                                    ? odds.equipment.sRank
                                    : odds.equipment.of100[Enum.Parse<ItemRarity>(column)]
                                        - (column == "Unique" ? odds.equipment.sRank : 0)
                            )
                    )
            )
            .Max();
        double offPage = promised.Select((of100, i) => Math.Abs(found[i] - of100)).Max(),
            offFragments = odds.fragments.Max(often => Math.Abs(Of100(fragments, $"{often.Key}") - often.Value));
        // Four slots should get 25 each. Heroes share evenly among those met, so one who never
        // came doesn't show here; the count of heroes below catches him.
        double offEqual = Math.Max(
            slots.Keys.Max(slot => Math.Abs(Of100(slots, slot) - 25)),
            heroes.Keys.Max(hero => Math.Abs(Of100(heroes, hero) - 100.0 / heroes.Count))
        );
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    drawn,
                    sure,
                    longestWait,
                    found = columns.Zip(found, static (column, of100) => $"{column} {of100:0.00}"),
                    offTable = Math.Round(offTable, 3),
                    offPage = Math.Round(offPage, 3),
                    offFragments = Math.Round(offFragments, 3),
                    offEqual = Math.Round(offEqual, 3),
                    heroes = heroes.Count,
                }
            )
        );
        // The deviations are in percentage points: 10,000 draws allow 250 / 100 = 2.5, and 1,000
        // about 7.9.
        return
            new[] { offTable, offPage, offFragments, offEqual }.Max() <= allowed
            && longestWait <= odds.sureAfter
            && heroes.Count == (int)PlayerType.Total
            ? 0
            : 1;
    }

    static void Count(Dictionary<string, int> all, string what) => all[what] = all.GetValueOrDefault(what) + 1;

    /// <summary>
    /// The share in percent of the whole tally; what was never counted gives 0.
    /// </summary>
    static double Of100(Dictionary<string, int> all, string what) =>
        100.0 * all.GetValueOrDefault(what) / all.Values.Sum();
}
