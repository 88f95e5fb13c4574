using Engine;
using Xunit;

/// <summary>A small board of letters; N is the new blessing, a dot is free and # is locked.</summary>
public sealed class BlessingPlacementTests
{
    const int Source = BlessingPlacement.Source,
        Remove = BlessingPlacement.Remove;

    /// <param name="moves">
    /// Each from one place to another: S is where the new one waits, R the remove slot, - is beside everything.
    /// </param>
    /// <param name="after">The board, what is left behind, and whether it can be confirmed.</param>
    [Theory]
    // Laid on a free slot, or given up.
    [InlineData("A........", "S1", "AN.......", ".", true)]
    [InlineData("A........", "S-", "A........", ".", false)]
    [InlineData("A........", "SR", "A........", "N", true)]
    [InlineData("A........", "SR RS S1", "AN.......", ".", true)]
    [InlineData("A........", "S1 0R", ".N.......", "A", true)]
    // What the new blessing pushes out returns when that moves on, but not before.
    [InlineData("AB.......", "S0", "NB.......", "A", true)]
    [InlineData("AB.......", "S0 01", "AN.......", "B", true)]
    [InlineData("AB.......", "S0 05", "AB...N...", ".", true)]
    [InlineData("AB.......", "S0 0S", "AB.......", ".", false)]
    [InlineData("AB.......", "S0 R- 05", "AB...N...", ".", true)]
    [InlineData("AB.......", "S0 RR 05", "AB...N...", ".", true)]
    [InlineData("AB.......", "S0 R5", "NB...A...", ".", true)]
    [InlineData("AB.......", "S0 R0", "AB.......", "N", true)]
    // A blessing that waits to be left behind makes room, and moves to the first free slot.
    [InlineData("AB.......", "1R S0", "NB.......", "A", true)]
    [InlineData("AB#......", "0R S1", "AN#......", "B", true)]
    [InlineData("ABCDEFGH.", "0R S8", ".BCDEFGHN", "A", true)]
    // A third one on the slot of the new one sends all three to new places.
    [InlineData("AB.......", "S0 10", "AN.......", "B", true)]
    // Others change places.
    [InlineData("AB.......", "01", "BA.......", ".", false)]
    [InlineData("AB.......", "S5 15", "AN...B...", ".", true)]
    [InlineData("AB.......", "00 0-", "AB.......", ".", false)]
    // A full board must lose one.
    [InlineData("ABCDEFGHI", "S0", "NBCDEFGHI", "A", true)]
    [InlineData("ABCDEFGHI", "SR", "ABCDEFGHI", "N", true)]
    [InlineData("ABCDEFGH#", "S8", "ABCDEFGH#", ".", false)]
    // The remove slot is taken, and nothing can be lifted from a locked one.
    [InlineData("AB.......", "0R SR", ".B.......", "A", false)]
    [InlineData("#A.......", "01", "#A.......", ".", false)]
    public void Blessings_change_places(string board, string moves, string after, string left, bool canConfirm)
    {
        Dictionary<char, BlessInstance> all = [];
        BlessInstance Of(char letter) =>
            all.TryGetValue(letter, out BlessInstance? known) ? known : all[letter] = Make(letter.ToString());
        var before = new BlessInstance?[3, 3];
        for (int slot = 0; slot < 9; slot++)
            before.Put(slot, char.IsLetter(board[slot]) ? Of(board[slot]) : null);
        var placement = new BlessingPlacement(Of('N'), before, slot => board[slot] == '#');
        foreach (string move in moves.Split(' '))
            if (placement.Lift(Place(move[0]).Value))
            {
                Assert.False(placement.CanConfirm);
                placement.LetGo(Place(move[1]));
            }
        string now = string.Concat(
            Enumerable
                .Range(0, 9)
                .Select(slot => board[slot] == '#' ? "#" : placement.Board.At(slot)?.InstanceID ?? ".")
        );
        Assert.Equal((after, left, canConfirm), (now, placement.Removed?.InstanceID ?? ".", placement.CanConfirm));
        Assert.Equal(!now.Contains('N') && left != "N", placement.At(Source) is not null);

        static int? Place(char letter) =>
            letter switch
            {
                'S' => Source,
                'R' => Remove,
                '-' => null,
                _ => letter - '0',
            };
    }

    /// <summary>Whatever is done, nothing is lost or doubled.</summary>
    [Fact]
    public void Each_blessing_is_in_one_place()
    {
        var random = new SeededChance(7);
        for (int game = 0; game < 400; game++)
        {
            int owned = random.Next(0, 10),
                locked = random.Next(0, 12);
            var board = new BlessInstance?[3, 3];
            for (int slot = 0; slot < owned; slot++)
                board.Put(slot, Make(null));
            var placement = new BlessingPlacement(Make(null), board, slot => slot == locked);
            for (int move = 0; move < 25; move++)
            {
                if (placement.Lift(random.Next(-2, 9)))
                    placement.LetGo(random.Next(0, 6) == 0 ? null : random.Next(-2, 9));
                BlessInstance[] there = [.. Enumerable.Range(-2, 11).Select(placement.At).OfType<BlessInstance>()];
                Assert.Equal((owned + 1, owned + 1), (there.Length, there.Distinct().Count()));
            }
        }
    }

    [Theory]
    [InlineData(true, "4")]
    [InlineData(false, "")]
    public void A_potion_is_used_up_and_lifts_the_curse_below_it(bool isCursed, string broken)
    {
        var placement = new BlessingPlacement(
            new(BoardGame.Record(new PurificationPotionBuff()), new SeededChance(1), "potion", 1),
            new BlessInstance?[3, 3],
            _ => false
        );
        Assert.True(placement.Lift(Source));
        placement.LetGo(4);
        var outcome = new PlacementOutcome(placement, slot => isCursed && slot == 4);
        Assert.Equal((broken, null), (string.Join(' ', outcome.BrokenCurses), outcome.Board.At(4)));
    }

    static BlessInstance Make(string? id) => new(BoardGame.Record(BlessTag.Power), new SeededChance(1), id, 1);
}
