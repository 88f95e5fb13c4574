/*
 * Lays out and draws texts with the game's real fonts and checks where lines break, how large
 * letters become and which sprites come out. Make builds a TextBlock on the shared Letters, a test
 * sets its Room, and Draw puts it into _list, where each visible letter is one sprite. TestSurface
 * shows nothing but counts the letters drawn and the pages emptied, which tells whether letters
 * were reused. The widths in the cases fit these fonts, so another font can move the breaks.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class TextBlockTests
{
    /// <summary>
    /// Size 40 is the starting point. Tests change single values through "with", which leaves this
    /// shared one as it is.
    /// </summary>
    static readonly TextLook _look = new() { size = 40, align = Spot.Parse("top-left", null) };

    readonly Fonts _fonts = new(Path.Combine(ContentFolder.Find(), "fonts"));
    readonly TestSurface _surface = new();
    readonly SpriteList _list = new();
    readonly Letters _letters;

    /// <summary>
    /// xUnit hands in the baked art. The mark "gold" serves the tests in which a text names a style
    /// of its own.
    /// </summary>
    public TextBlockTests(BakedArt baked) =>
        _letters = new(_fonts, _surface, baked.Book)
        {
            Marks =
            {
                ["gold"] = new() { color = Color.Parse("#ffc63d"), scale = 2 },
            },
        };

    /// <summary>
    /// The bar stands for a line break. Korean breaks between words, and inside one only if it is
    /// wider than the room. U+200B allows a break and isn't shown, an opening bracket doesn't end a
    /// line, and "stage" moves down with its number unless the two don't fit on one line.
    /// </summary>
    [Theory]
    [InlineData("공격력이 오르고 쿨타임이 줄어듭니다", 200, "공격력이|오르고|쿨타임이|줄어듭니다")]
    [InlineData("가나다라마바사아", 130, "가나다|라마바|사아")]
    [InlineData("Attack rises by 15%", 250, "Attack rises|by 15%")]
    [InlineData("a\n\nb<br>c", 500, "a||b|c")]
    [InlineData("White\u200BNight\u200BSnow", 130, "White|Night|Snow")]
    [InlineData("勇者は「剣」を持つ", 125, "勇者は|「剣」を|持つ")]
    [InlineData("Astra's beanstalk, from stage 1", 570, "Astra's beanstalk, from|stage 1")]
    [InlineData("stage 1.", 110, "stage|1.")]
    [InlineData("It holds 5 keys", 180, "It holds 5|keys")]
    public void Lines_break_where_a_reader_expects_it(string text, float width, string lines)
    {
        TextBlock block = Make(text, _look);
        block.Room = new(width, 1000);
        Assert.Equal(lines, block.ShownText.Replace('\n', '|'));
    }

    /// <summary>
    /// A centred text gives up width in its first line so that the last isn't a single short word:
    /// "my" goes down with "lantern?". Breaks after a sentence or a comma are preferred.
    /// </summary>
    [Theory]
    [InlineData("Cold floor. Where's my lantern?", 520, "Cold floor. Where's|my lantern?")]
    [InlineData(
        "One pickaxe, one rock. A bomb breaks up to 8!\nFind the hidden stone.",
        760,
        "One pickaxe, one rock.|A bomb breaks up to 8!|Find the hidden stone."
    )]
    [InlineData("Short", 520, "Short")]
    [InlineData("飛びこみ、切り、ここぞで防ぎます。", 420, "飛びこみ、切り、|ここぞで防ぎます。")]
    [InlineData("訓練を終えました。よくできました！", 400, "訓練を終えました。|よくできました！")]
    [InlineData("小さな贈り物です。", 260, "小さな|贈り物です。")]
    [InlineData("用英雄碎片点灯，每盏灯都会更强。", 400, "用英雄碎片点灯，|每盏灯都会更强。")]
    public void No_word_is_left_alone_below_a_centred_line(string text, float width, string lines)
    {
        TextBlock block = Make(text, _look with { align = Spot.Center });
        block.Room = new(width, 1000);
        Assert.Equal(lines, block.ShownText.Replace('\n', '|'));
        // A box that is as wide as its text breaks it in the same places.
        block.Room = new(block.Preferred(width).X, 1000);
        Assert.Equal(lines, block.ShownText.Replace('\n', '|'));
    }

    /// <summary>
    /// Tints hold alpha in the top byte, then blue, green and red, so #ffc63d becomes 0xFF3DC6FF.
    /// Names of marks ignore case, and a style can be named directly, as in &lt;Gold&gt;. In the
    /// fourth case &lt;/color&gt; also ends the &lt;b&gt; inside it, so the later &lt;/b&gt; closes
    /// nothing and is shown as text.
    /// </summary>
    [Theory]
    [InlineData("<Color=#FF0000>a</COLOR>b", "ab", 0xFF0000FF, 0xFFFFFFFF)]
    [InlineData("<style=gold>a</style>b", "ab", 0xFF3DC6FF, 0xFFFFFFFF)]
    [InlineData("<Gold>a</gold>b", "ab", 0xFF3DC6FF, 0xFFFFFFFF)]
    [InlineData("<color=#00ff00><b>a</color>b</b>", "ab</b>", 0xFF00FF00, 0xFFFFFFFF)]
    [InlineData("<color=loud>a</color>", "<color=loud>a</color>", 0xFFFFFFFF, 0xFFFFFFFF)]
    [InlineData("1< 2 <3 <size=-4>", "1< 2 <3 <size=-4>", 0xFFFFFFFF, 0xFFFFFFFF)]
    public void Marks_colour_letters_and_broken_ones_are_shown(string text, string shown, uint first, uint second)
    {
        TextBlock block = Make(text, _look);
        Assert.Equal(shown, block.ShownText);
        Draw(block);
        Assert.Equal((first, second), (_list.Sprites[0].Tint, _list.Sprites[1].Tint));
    }

    [Fact]
    public void A_text_that_is_too_long_shrinks_and_then_ends_in_dots()
    {
        TextBlock text = Make(
            "Sword of the patient gardener",
            _look with
            {
                leastSize = 20,
                shortens = true,
                wraps = false,
            }
        );
        text.Room = new(400, 50);
        // At 40 the text is too wide for 400, so a smaller size is taken that nearly fills the
        // room. For a width of 150 even the least size of 20 is too large, and only then is the
        // text cut.
        Assert.InRange(text.LetterSize, 20, 39);
        Assert.InRange(text.Size.X, 350, 400.1f);
        Assert.False(text.IsShortened);
        text.Room = new(150, 50);
        Assert.Equal(20, text.LetterSize);
        Assert.True(text.IsShortened && text.Size.X <= 150);
    }

    [Fact]
    public void Dots_behind_a_picture_have_the_colour_of_the_text()
    {
        TextBlock text = Make("<sprite=icons/coin>Gardener", _look with { shortens = true, wraps = false });
        text.Room = new(90, 50);
        // The picture counts as one letter, U+FFFC. The dots come right behind it and must take
        // the white of the text, not the look of the picture.
        Assert.Equal("\uFFFC…", text.ShownText);
        Draw(text);
        Assert.Equal(uint.MaxValue, _list.Sprites[^1].Tint);
    }

    /// <summary>
    /// The look asks for 28, but 48 is wanted for reading. Heights of 60 and 48 allow that, while
    /// 36 allows 40, which is 36 / 0.9. Afterwards a width of 150 becomes the limit, and the text
    /// should nearly fill it.
    /// </summary>
    [Theory]
    [InlineData(60, 48)]
    [InlineData(48, 48)]
    [InlineData(36, 40)]
    public void Letters_that_are_too_small_to_read_grow_as_far_as_there_is_room(float height, float size)
    {
        TextBlock text = Make("Gardener", _look with { size = 28, leastSize = 20, wraps = false });
        (text.Room, text.ReadableSize) = (new(400, height), 48);
        Assert.Equal(size, text.LetterSize);
        text.Room = new(150, height);
        Assert.InRange(text.Size.X, 130, 150.01f);
    }

    [Fact]
    public void Before_they_stay_too_small_to_read_letters_become_narrower()
    {
        TextBlock text = Make("Gardener", _look with { size = 28, leastSize = 20, wraps = false });
        text.ReadableSize = 48;
        // Measured before there is a Room, this is the full width against which the narrower rooms
        // are set.
        float whole = text.Size.X;
        text.Room = new(whole * 0.8f, 60);
        Assert.Equal(48, text.LetterSize);
        Assert.InRange(text.Size.X, whole * 0.7f, whole * 0.8f + 0.01f);
        // At 0.8 of the width narrower letters were enough and the size stayed 48. At half they
        // aren't, so the size falls too, though not below the look's own 28.
        text.Room = new(whole * 0.5f, 60);
        Assert.InRange(text.LetterSize, 28, 40);
    }

    /// <summary>
    /// Size and least size are both 20, so shrinking is ruled out and only the width can give.
    /// </summary>
    [Fact]
    public void What_fits_at_no_size_becomes_narrower()
    {
        TextBlock text = Make("Gardener", _look with { size = 20, leastSize = 20, wraps = false });
        float whole = text.Size.X;
        text.Room = new(whole * 0.8f, 60);
        Assert.Equal(20, text.LetterSize);
        Assert.InRange(text.Size.X, whole * 0.7f, whole * 0.8f + 0.01f);
        text.Room = new(whole * 0.4f, 60);
        // At 0.4 the letters would become too narrow to read, so they keep their full width and
        // run out of the room.
        Assert.Equal(whole, text.Size.X);
    }

    [Fact]
    public void Its_size_is_known_at_once_and_the_same_in_every_window()
    {
        Vector2 size = Make("킹 슬라임\nKING SLIME", _look).Preferred();
        // A window of another size must not change the layout, or texts would break differently
        // from one screen to the next.
        _surface.Fit = new(333, 777);
        TextBlock small = Make("킹 슬라임\nKING SLIME", _look);
        Assert.Equal(size, small.Preferred());
        Assert.Equal(size, small.Size);
        // Two lines of size 40 at 50 each. With a width of 100 the lines wrap, and the text grows
        // taller.
        Assert.Equal(100, size.Y);
        Assert.True(small.Preferred(100).Y > 100);
    }

    [Fact]
    public void The_large_font_is_read_only_for_letters_that_the_others_lack()
    {
        Draw(Make("어둠의 던전", _look with { font = "title" }));
        Assert.Equal(["title.ttf"], _fonts.Loaded);
        // The title font lacks this rare syllable. It is still drawn as one letter, and only now
        // is the large font loaded.
        Assert.Equal(1, Draw(Make("갂", _look with { font = "title" })));
        Assert.Contains("all.ttf", _fonts.Loaded);
    }

    [Fact]
    public void For_a_font_that_is_not_there_others_stand_in_and_the_log_says_so()
    {
        var log = new TestLog();
        using var game = new Game(log: log);
        // Both letters are drawn with another font, and the missing one is reported once, not for
        // each letter.
        Assert.Equal(2, Draw(Make("Hi", _look with { font = "titel" })));
        Assert.Contains("titel.ttf", Assert.Single(log.Warnings));
    }

    [Fact]
    public void An_unchanged_text_is_written_without_work_or_memory()
    {
        TextBlock text = Make("공격력이 <color=#ffc63d>15%</color> 오릅니다", _look with { outline = 4 });
        // The first drawing fills the sheet of letters and may allocate; only what comes after it
        // is measured.
        Draw(text);
        int drawn = _surface.LettersDrawn;
        // An equal look, built apart from the one in use and outside the measured code, so that
        // neither a comparison by reference nor its own creation spoils the result.
        TextLook same = _look with { outline = 4 };
        Assert.Equal(0, Garbage.Of(WriteAgain));
        Assert.Equal(drawn, _surface.LettersDrawn);

        void WriteAgain()
        {
            for (int i = 0; i < 100; i++)
            {
                text.Text = "공격력이 <color=#ffc63d>15%</color> 오릅니다";
                text.Look = same;
                Draw(text);
            }
        }
    }

    [Fact]
    public void A_typewriter_shows_the_first_letters_and_moves_them()
    {
        TextBlock text = Make("<b>ab</b> cd", _look);
        // Marks don't count as letters, but the space does: a, b, space, c, d.
        Assert.Equal(5, text.LetterCount);
        Draw(text);
        SpriteRecord still = _list.Sprites[1];
        _list.Clear();
        text.Draw(_list, Matrix3x2.Identity, Color.White, letter => letter == 1
                ? new()
                {
                    Shift = new(3, 10),
                    Scale = 2,
                    Alpha = 0.5f,
                }
                : new() { Alpha = letter < 4 ? 1 : 0 });
        // The space has no sprite and d has an alpha of 0, which leaves a, b and c.
        Assert.Equal(3, _list.Sprites.Length);
        SpriteRecord moved = _list.Sprites[1];
        // A shift of 10 up makes Y smaller by 10, the scale of 2 doubles RightX, and an alpha of
        // 0.5 becomes 128 in the top byte.
        Assert.Equal(
            (still.X + 3, still.Y - 10, still.RightX * 2, 128u),
            (moved.X, moved.Y, moved.RightX, moved.Tint >> 24)
        );
    }

    [Fact]
    public void A_full_sheet_keeps_the_letters_of_the_picture_in_the_making()
    {
        TextBlock first = Make("가", _look with { size = 120 });
        Draw(first);
        SpriteRecord before = _list.Sprites[0];
        int size = 121;
        // The first letter opens the first page, which is emptied once before use.
        Assert.Equal(1, _surface.PagesEmptied);
        // Each round takes a new size, so no letter can be reused and the sheet fills until a
        // second page is begun.
        while (_surface.LetterPages.Count < 2)
            Draw(Make("나다라마바사아자차카타파하", _look with { size = size++ }));
        Assert.NotEqual(before.Page, _list.Sprites[^1].Page);
        Assert.Equal(2, _surface.PagesEmptied);
        Draw(first);
        // The first page was not given up when the second began, so the letter has the very same
        // sprite as before.
        Assert.Equal(before, _list.Sprites[0]);
        // Round once: the first page was emptied, and the letter is drawn again.
        for (int drawn = _surface.LettersDrawn; _surface.LettersDrawn < drawn + 800; )
            Draw(Make("나다라마바사아자차카타파하", _look with { size = size++ }));
        // Exactly one letter more shows that the old one was gone from the sheet and was drawn
        // again when asked for.
        int all = _surface.LettersDrawn;
        Draw(first);
        Assert.Equal(all + 1, _surface.LettersDrawn);
    }

    /// <summary>
    /// Sets no Room, so a block starts unbounded until the test gives it one.
    /// </summary>
    TextBlock Make(string text, TextLook look) => new(_letters) { Text = text, Look = look };

    /// <summary>Returns how many letters are seen.</summary>
    int Draw(TextBlock text)
    {
        // Cleared first, so that indexes into Sprites count from this text's first visible letter.
        _list.Clear();
        text.Draw(_list, Matrix3x2.Identity, Color.White);
        return _list.Sprites.Length;
    }
}
