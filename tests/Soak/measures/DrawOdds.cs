/*
 * Draws pieces and fragments from a running server, tallies them, and compares their shares with
 * both the server's table and the page it serves. Run alternates the two kinds of draws on one
 * instance, which holds the tallies and counters, until enough pieces have come. Then it reads the
 * page and leaves the verdict to Tell, which also checks the longest wait for an S-rank and the
 * number of heroes.
 */
using System.Globalization;
using System.Net;
using System.Text.RegularExpressions;
using Server;

/// <summary>Compares what the server really draws with the odds that its page promises.</summary>
sealed class DrawOdds(SummonOdds odds)
{
    const int AtOnce = 10,
        DrawsForFullBag = 200;

    /// <summary>
    /// These are keys of the tally and, except for "S-rank", names of ItemRarity that InTable
    /// parses. Their order must be that of the cells on the page, since Tell compares them by
    /// position.
    /// </summary>
    static readonly string[] _columns = ["Common", "Uncommon", "Rare", "Unique", "S-rank", "Legend"];

    readonly Tally _pieces = new(),
        _slots = new(),
        _fragments = new(),
        _heroes = new();
    int _drawn,
        _waited,
        _longestWait,
        _sure;

    [Trial(
        "--draw-odds",
        "draws so many pieces and fragments on the server, and compares them with its table and with the "
            + "page that players read"
    )]
    public static async Task<int> Run(int draws = 10_000)
    {
        Content content = ServerContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["CrystalStone"] = 2 * draws;
        await using GameServer server = await GameServer.Start(new() { Content = content, IsForDevelopers = true });
        using var http = new HttpClient { BaseAddress = server.Address };
        TestPlayer player = await TestPlayer.SignIn(http);
        var result = new DrawOdds(content.Get<SummonOdds>(SummonOdds.ResourceName));
        while (result._drawn < draws)
        {
            await result.DrawPieces(player);
            await result.DrawFragments(player);
            // AtOnce must divide DrawsForFullBag, or the count steps over some of its multiples.
            // With ten pieces in each answer, the reset comes after every 20 rounds.
            if (result._drawn % DrawsForFullBag == 0)
                await player.Ask<EquipmentMutationResponse>("equipmentReset", new EquipmentResetRequest());
        }
        // Decoding turns an encoded dash into the character that Promised reads as zero. If
        // Promised finds no row of odds, it returns an empty array, and Max in Tell throws.
        double[] promised = Promised(WebUtility.HtmlDecode(await http.GetStringAsync("/odds?language=en")));
        // Five standard deviations of an even chance, which varies most.
        return result.Tell(promised, allowed: 5 * 50 / Math.Sqrt(draws)) ? 0 : 1;
    }

    async Task DrawPieces(TestPlayer player)
    {
        GachaRollResponse answer = await player.Ask<GachaRollResponse>(
            "gachaRoll",
            new GachaRollRequest { count = AtOnce, category = "All" }
        );
        foreach (GachaResultEntryFb piece in answer.results)
        {
            _drawn++;
            // The draw that brings the S-rank counts too: with S-ranks at draws 3 and 10, the
            // waits are 3 and 7. So the longest may equal sureAfter, but not exceed it.
            _waited++;
            _longestWait = Math.Max(_longestWait, _waited);
            if (piece.isSRank)
                _waited = 0;
            // Every so often an S-rank is certain. The table doesn't count those.
            if (_drawn % odds.sureAfter == 0)
                _sure++;
            else
                _pieces.Add(
                    piece is { isSRank: true, rarity: (int)ItemRarity.Unique }
                        ? "S-rank"
                        : $"{(ItemRarity)piece.rarity}"
                );
            _slots.Add($"{EquipmentKind.Of(piece.itemId).Slot}");
        }
    }

    async Task DrawFragments(TestPlayer player)
    {
        GachaCharacterRollResponse answer = await player.Ask<GachaCharacterRollResponse>(
            "gameGachaRollCharacter",
            new GachaCharacterRollRequest { count = AtOnce }
        );
        foreach (GachaCharacterResultEntryFb fragment in answer.results)
        {
            _fragments.Add($"{fragment.amount}");
            _heroes.Add(fragment.fragmentKey);
        }
    }

    /// <summary>The odds in the first row of the page, which are those of these draws, in percent.</summary>
    static double[] Promised(string page) =>
        [
            .. Regex
                .Match(page, "<tr><th>[^<]*</th>(<td>.*?)</tr>")
                .Groups[1]
                .Value.Split("</td>", StringSplitOptions.RemoveEmptyEntries)
                .Select(static cell => cell[4..] == "–" ? 0 : double.Parse(cell[4..], CultureInfo.InvariantCulture)),
        ];

    /// <returns>Whether the server draws as it promises.</returns>
    bool Tell(double[] promised, double allowed)
    {
        double[] found = [.. _columns.Select(column => Of100(_pieces, column))];
        // Each of these is the largest gap in percentage points. For 10,000 draws, 5 * 50 / 100 =
        // 2.5 points are allowed.
        double offTable = _columns.Select((column, i) => Math.Abs(found[i] - InTable(column))).Max(),
            offPage = promised.Select((of100, i) => Math.Abs(found[i] - of100)).Max(),
            offFragments = odds.fragments.Max(often => Math.Abs(Of100(_fragments, $"{often.Key}") - often.Value)),
            offEqual = Math.Max(OffEqual(_slots), OffEqual(_heroes));
        Trials.Tell(
            new
            {
                drawn = _drawn,
                sure = _sure,
                longestWait = _longestWait,
                found = _columns.Zip(found, static (column, of100) => $"{column} {of100:0.00}"),
                offTable = Math.Round(offTable, 3),
                offPage = Math.Round(offPage, 3),
                offFragments = Math.Round(offFragments, 3),
                offEqual = Math.Round(offEqual, 3),
                allowed = Math.Round(allowed, 3),
                heroes = _heroes.Count,
            }
        );
        return new[] { offTable, offPage, offFragments, offEqual }.Max() <= allowed
            && _longestWait <= odds.sureAfter
            && _heroes.Count == (int)PlayerType.Total;
    }

    /// <summary>
    /// The table's share of Unique includes S-ranks, but DrawPieces tallies those apart. If Unique
    /// had 5 percent and S-rank 1, plain Unique pieces would be expected in 4.
    /// </summary>
    double InTable(string column) =>
        column switch
        {
            "S-rank" => odds.equipment.sRank,
            "Unique" => odds.equipment.of100[ItemRarity.Unique] - odds.equipment.sRank,
            _ => odds.equipment.of100[Enum.Parse<ItemRarity>(column)],
        };

    /// <summary>
    /// Expects equal shares for the keys that were drawn: with four, 25 percent each. One that
    /// never came has no key here, so Tell counts the heroes as well.
    /// </summary>
    static double OffEqual(Tally all) => all.Keys.Max(one => Math.Abs(Of100(all, one) - 100.0 / all.Count));

    /// <summary>
    /// What was never drawn has no key and counts as zero percent.
    /// </summary>
    static double Of100(Tally all, string what) => 100.0 * all.GetValueOrDefault(what) / all.Values.Sum();
}
