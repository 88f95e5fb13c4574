using Engine;
using OutGame.Backend;

/// <summary>A page of the exchange, known by its coin.</summary>
public sealed class ExchangeTab : Component
{
    const float GoneSeconds = 0.2f;

    public required Image icon;
    public required Text label,
        count;
    public required Box here;
    public required TextStyle chosenStyle,
        otherStyle;

    Action? _chosen;

    /// <summary>The width that its file gives it, before it ever shrinks.</summary>
    float? _width;
    Tween? _leaving;

    public string PageId { get; private set; } = "";
    public ItemIDType? Coin { get; private set; }

    /// <summary>Its page has ended, and it shrinks or is gone.</summary>
    public bool IsLeaving => _leaving is not null;

    public void Show(ExchangeShopPageData page, bool isChosen, Action chosen)
    {
        PageId = page.PageId;
        Coin = page.Coin;
        _chosen = chosen;
        icon.picture = ExchangeGoods.PictureOf(page.Coin);
        label.WriteBy(() => NameOf(page));
        int have = ExchangeFunds.SpendableOn(page);
        count.WriteBy(() => string.Create(Texts.Writing, $"{have:N0}"));
        label.style = isChosen ? chosenStyle : otherStyle;
        here.Object.IsOn = isChosen;
        Stay();
    }

    /// <summary>Shrinks away, since its page has ended.</summary>
    public void Leave()
    {
        Box box = Object.Need<Box>();
        Object.Need<Button>().isPressable = false;
        float from = box.size.X;
        _leaving = Game
            .Tweens.Run(this, GoneSeconds, part => box.size.X = from * (1 - part))
            .InRealTime()
            .OnCompleted(() => Object.IsOn = false);
    }

    protected override void Created() => Object.Need<Button>().Authored += () => _chosen?.Invoke();

    void Stay()
    {
        _leaving?.Kill();
        _leaving = null;
        Object.IsOn = true;
        Object.Need<Button>().isPressable = true;
        Box box = Object.Need<Box>();
        _width ??= box.size.X;
        box.size.X = _width.Value;
    }

    /// <summary>
    /// The game's own pages have names of their own. The page of any other event is called after its coin.
    /// </summary>
    static string NameOf(ExchangeShopPageData page) =>
        page.Coin switch
        {
            ItemIDType.BorderBlockadeSeason1Coin => Game.Of<Texts>().Get("UI_BoundaryBlockadeBattle"),
            ItemIDType.EventCoin => Game.Of<Texts>().Get("UI_ShellCollecting"),
            ItemIDType.UniversalFragment => Game.Of<Texts>().Get("Currency_OmniShard_Name"),
            { } coin => ExchangeGoods.NameOf(coin),
            null => Game.Of<Texts>().Get("UI_InAppShop_Name"),
        };
}
