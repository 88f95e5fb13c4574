/*
 * Drives the shop of the playground with scrolling, dragging, tapping and typing, and measures a
 * long list made from a template. The constructor lets the shop run for half a second before a
 * test begins. The tests look at the list through Cells and First, which ask it for the record
 * behind a cell, and at places through Middle, which lays the screen out first.
 */
using System.Numerics;
using Engine;
using Xunit;

public sealed class PlaygroundShopTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("playground-shop", language: "en");

    PlaygroundShop Shop => _driver.Find<PlaygroundShop>();

    public PlaygroundShopTests() => _driver.Run(0.5f);

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Two_hundred_goods_share_a_handful_of_cells()
    {
        Rows goods = Shop.goods;
        Assert.Equal((200, 0), (goods.Count, First));
        int cells = Cells.Length;
        Assert.InRange(cells, 30, 45);
        _driver.Scroll(goods, -20);
        Assert.InRange(First, 45, 60);
        goods.GoTo(199);
        Assert.Equal(199, Cells.Max(cell => goods.RecordOf(cell.Object)));
        // The way there takes 0.3 s, so the 0.4 s below see it arrive, with record 100 in the
        // middle of the list.
        goods.GoTo(100, seconds: 0.3f);
        _driver.Run(0.4f);
        Assert.Contains(Cells, cell =>
            goods.RecordOf(cell.Object) == 100 && Math.Abs(Middle(cell).Y - Middle(goods).Y) < 20
        );
        // Scrolling and both jumps must get by with the cells from the start, so the content may
        // not have gained a child.
        Assert.Equal(cells, goods.view.Object.GetInChildren<ScrollView>().content.Object.Children.Count);
    }

    [Fact]
    public void A_cell_dropped_on_another_changes_places_with_it()
    {
        PlaygroundGoods coin = _driver.RowOf<PlaygroundGoods>(Shop.goods, 0),
            key = _driver.RowOf<PlaygroundGoods>(Shop.goods, 7);
        (Picture? one, Picture? other) = (coin.icon.picture, key.icon.picture);
        // Two equal pictures would hide whether the cells changed places.
        Assert.NotEqual(one, other);
        _driver.Drag(coin, key, restSeconds: 0.4f);
        Assert.Equal((other, one), (coin.icon.picture, key.icon.picture));
        // Without a rest the same gesture moves the list, as First shows, and must leave the goods
        // in their order.
        _driver.Drag(Middle(coin), Middle(coin) + new Vector2(0, 500));
        Assert.NotEqual(0, First);
        Assert.Equal(
            (other, one),
            (
                _driver.RowOf<PlaygroundGoods>(Shop.goods, 0).icon.picture,
                _driver.RowOf<PlaygroundGoods>(Shop.goods, 7).icon.picture
            )
        );
    }

    [Fact]
    public void Tabs_a_word_and_a_choice_narrow_the_list()
    {
        _driver.Click(Shop.tabs.All[1]);
        int money = Shop.goods.Count;
        Assert.InRange(money, 10, 60);
        _driver.Click(Shop.search);
        _driver.Type("CRYSTAL");
        int crystals = Shop.goods.Count;
        Assert.InRange(crystals, 1, money - 1);
        _driver.Type("<b>");
        Assert.Equal((0, true), (Shop.goods.Count, Shop.instead.Object.IsActive));
        // "CRYSTAL<b>" has ten characters, so ten presses empty the field and the tab alone
        // narrows the list again.
        for (int i = 0; i < 10; i++)
            _driver.Press(Key.Backspace);
        _driver.Click(Shop.rare);
        Assert.InRange(Shop.goods.Count, 1, money - 1);
    }

    [Fact]
    public void A_long_list_costs_no_more_than_what_is_seen_of_it()
    {
        SceneObject made = _driver.Content.Get<Template>("list").Make().Object;
        Rows list = made.Get<Rows>();
        var sprites = new SpriteList();
        list.Show(Enumerable.Range(0, 2000).ToArray(), (RowContent row, int number) =>
            row.title.Value = $"Record {number}"
        );
        // The list is not on the screen yet and has had no layout. The jump must hold until
        // Picture lays it out.
        list.GoTo(1000);
        made.SetParent(Shop.Object);
        Picture();
        Assert.Contains(
            "Record 1000",
            made.GetInChildren<ScrollView>().content.Object.Children.Select(row => row.Get<RowContent>().title.Value)
        );
        Assert.InRange(sprites.Sprites.Length, 300, 1500);
        // The picture drawn above has already made the cells and let the sprite list grow, so this
        // one shows the steady cost.
        Assert.Equal(0, Garbage.Of(Picture));

        void Picture()
        {
            _driver.Game.Screens.Layout();
            sprites.Clear();
            _driver.Game.Screens.Draw(sprites);
        }
    }

    [Fact]
    public void A_long_text_keeps_its_caret_in_sight_and_a_press_puts_it_elsewhere()
    {
        TextField search = Shop.search;
        Box caret = search.caret;
        Area view = caret.Object.Parent.Get<Box>().AreaOnCanvas;
        _driver.Click(search);
        _driver.Type("Wer das hier liest, hat einen sehr langen Namen");
        Assert.InRange(Middle(caret).X, view.Most.X - 10, view.Most.X);
        _driver.Press(Key.Home);
        Assert.InRange(Middle(caret).X, view.Least.X, view.Least.X + 10);
        // "Wer " is four characters long. Three units past its width the caret lands just before
        // "das".
        _driver.Tap(Middle(search.line) with { X = view.Least.X + search.line.WidthUpTo(4) + 3 });
        // This sign is two code points that are seen as one. Left and Delete must each treat it as
        // a whole, or a rest of it would stand beside "all ".
        _driver.Type("👍🏽");
        _driver.Press(Key.Left);
        _driver.Press(Key.Delete);
        _driver.Type("all ");
        Assert.StartsWith("Wer all das hier", search.Written, StringComparison.Ordinal);
    }

    /// <summary>
    /// Min passes over cells without a record and gives null if none has one, which becomes -1.
    /// </summary>
    int First => Cells.Min(cell => Shop.goods.RecordOf(cell.Object)) ?? -1;

    PlaygroundGoods[] Cells
    {
        get
        {
            var cells = new List<PlaygroundGoods>();
            Shop.goods.Object.GetAllInChildren(cells);
            return [.. cells.OrderBy(cell => Shop.goods.RecordOf(cell.Object))];
        }
    }

    Vector2 Middle(Component element)
    {
        _driver.Game.Screens.Layout();
        return element.Object.Get<Box>().AreaOnCanvas.Middle;
    }
}
