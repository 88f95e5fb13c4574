/*
 * Writes, reads and settles small records per account and key, and looks at the files that this
 * leaves behind. SignIn yields a scope, which TryWrite and TryRead take together with a key. The
 * result of TryRead says whether the journal could answer, and its out value whether there is a
 * record. All tests share one ForgetfulFiles per instance, through which they also damage files or
 * make calls fail.
 */
using System.Text;
using OutGame.Auth;
using Xunit;

public sealed class ItemMutationJournalTests : IDisposable
{
    readonly ForgetfulFiles _files = new();
    readonly GameDriver _driver;

    /// <summary>
    /// The driver gets the same _files that the tests inspect, so both see what the journal has
    /// written.
    /// </summary>
    public ItemMutationJournalTests() => _driver = GameDriver.Start("dim", files: _files);

    /// <summary>
    /// Single throws unless exactly one record exists, so a test has to write one first. Names
    /// ending in .tmp or .broken-1 don't match and may lie beside it.
    /// </summary>
    string TheFile =>
        _files
            .Names()
            .Single(static name =>
                name.StartsWith("item_mutations/", StringComparison.Ordinal)
                && name.EndsWith(".json", StringComparison.Ordinal)
            );

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Without_an_account_nothing_is_kept()
    {
        Assert.False(ItemMutationJournal.TryRead(ItemMutationJournal.Capture(), "a", out Note? _));
        Assert.False(ItemMutationJournal.TryWrite(ItemMutationJournal.Capture(), "a", new Note()));
    }

    [Fact]
    public void A_record_lies_in_a_file_of_its_own_whose_name_tells_nothing()
    {
        ItemMutationJournal.Scope scope = SignIn("first");
        Assert.Null(Read(scope, "a"));
        Assert.True(ItemMutationJournal.TryWrite(scope, "a", new Note { text = "검", kind = ItemRarity.Rare }));
        Assert.Matches("^item_mutations/[0-9A-F]{64}\\.json$", TheFile);
        // The kind is stored as its number, here 2 for Rare, and the Korean letter stays
        // unescaped. Renumbering ItemRarity would change the meaning of stored records.
        Assert.Equal("""{"text":"검","kind":2}""", Encoding.UTF8.GetString(_files.Read(TheFile)));
    }

    [Fact]
    public void A_record_waits_for_its_account_until_it_is_settled()
    {
        ItemMutationJournal.Scope first = SignIn("first");
        Assert.True(ItemMutationJournal.TryWrite(first, "a", new Note { text = "x" }));
        Assert.Null(Read(SignIn("second"), "a"));
        Assert.Null(Read(first with { Channel = "qa" }, "a"));
        Assert.Null(Read(first, "b"));

        ItemMutationJournal.Scope again = SignIn("first");
        // A scope ends with its sign-in: even the same uid gets a new one, but the record is found
        // through it.
        Assert.False(first.IsCurrent);
        Assert.True(again.IsCurrent);
        // Half a write that a kill has left.
        _files.Write(TheFile + ".tmp", "{\"te"u8);
        Assert.Equal("x", Read(again, "a")?.text);
        Assert.True(ItemMutationJournal.TryWrite<Note>(again, "a", null));
        // Settling a record writes null into its file and doesn't delete it.
        Assert.Equal("null", Encoding.UTF8.GetString(_files.Read(TheFile)));
        Assert.Null(Read(again, "a"));
    }

    [Theory, InlineData("{\"text\":"), InlineData("{\"text\":\"\",\"kind\":0}"), InlineData("")]
    public void A_damaged_record_is_set_aside_and_holds_nothing_up(string damaged)
    {
        ItemMutationJournal.Scope scope = SignIn("first");
        Assert.True(ItemMutationJournal.TryWrite(scope, "a", new Note { text = "x" }));
        string file = TheFile;
        _files.Write(file, Encoding.UTF8.GetBytes(damaged));
        // A damaged record counts as none: the read succeeds with null, which leaves the key free
        // for the next write. The second case is valid JSON and fails only the check that is
        // passed in.
        Assert.True(
            ItemMutationJournal.TryRead(scope, "a", out Note? none, static note => note.text.Length > 0) && none is null
        );
        Assert.Equal(damaged, Encoding.UTF8.GetString(_files.Read(file + ".broken-1")));
        Assert.True(ItemMutationJournal.TryWrite(scope, "a", new Note { text = "y" }));
        Assert.True(ItemMutationJournal.TryRead(scope, "a", out Note? next) && next?.text == "y");
    }

    [Fact]
    public void A_tired_disk_is_asked_again()
    {
        ItemMutationJournal.Scope scope = SignIn("first");
        Assert.True(ItemMutationJournal.TryWrite(scope, "a", new Note { text = "x" }));
        _files.Unreadable = TheFile;
        // Here the read fails, whereas a damaged file gives true and null: a caller must not take
        // a passing fault for a missing record.
        Assert.False(ItemMutationJournal.TryRead(scope, "a", out Note? _));
        _files.Unreadable = null;
        _files.CallsLeft = 1;
        Assert.False(ItemMutationJournal.TryWrite(scope, "a", new Note { text = "y" }));
        _files.CallsLeft = int.MaxValue;
        // The failed write has left the old record whole: x is read, not y.
        Assert.True(ItemMutationJournal.TryRead(scope, "a", out Note? found) && found?.text == "x");
    }

    static Note? Read(ItemMutationJournal.Scope scope, string key)
    {
        Assert.True(ItemMutationJournal.TryRead(scope, key, out Note? found));
        return found;
    }

    ItemMutationJournal.Scope SignIn(string uid)
    {
        _driver.SignIn(uid);
        AccountScopedCacheCoordinator.ClearAll();
        return ItemMutationJournal.Capture();
    }

    sealed class Note
    {
        public string text = "";
        public ItemRarity kind;
    }
}
