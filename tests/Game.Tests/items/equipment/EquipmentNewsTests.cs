/*
 * Puts a running game through changes of bag, worn pieces and money, and asks EquipmentNews.HasAny
 * after each one. The answer must be true when a piece in the bag beats the worn one, or when a
 * merge can be made and paid for at once. xUnit builds a new instance for each test, so each has
 * its own game, which Dispose ends.
 */
using Xunit;
using static EquipmentGame;

public sealed class EquipmentNewsTests : IDisposable
{
    readonly EquipmentGame _game = new();

    public void Dispose() => _game.Dispose();

    [Fact]
    public void Only_pieces_that_make_him_stronger_now_are_news()
    {
        Assert.False(EquipmentNews.HasAny());
        _game.Give(Ruby);
        Assert.True(EquipmentNews.HasAny());
        _game.Wear(Ruby);
        Assert.False(EquipmentNews.HasAny());
        // A second piece of the same kind is no better, but three become a better one.
        _game.Give(Ruby);
        Assert.False(EquipmentNews.HasAny());
        _game.Give(Ruby);
        // The worn ring counts as one of the three, so two more in the bag are enough.
        Assert.True(EquipmentNews.HasAny());
    }

    [Fact]
    public void Of_two_pieces_of_one_rarity_the_one_that_gives_more_is_better()
    {
        // Of this step, two pieces of different lines can't be merged.
        const int UniquePearl = Pearl + 3020,
            UniqueHeart = UniquePearl + 3;
        _game.Give(UniquePearl, UniqueHeart).Wear(UniqueHeart);
        Assert.False(EquipmentNews.HasAny());
        _game.Wear(UniquePearl);
        Assert.True(EquipmentNews.HasAny());
    }

    [Fact]
    public void What_he_cannot_pay_for_is_no_news()
    {
        _game.Give(RareRuby, RareRuby, RareRuby).Wear(RareRuby);
        Assert.False(EquipmentNews.HasAny());
        // Two stones pay for this merge, and so do ten grindstones without a stone; nine are too
        // few.
        Pay(ItemIDType.PhantasmStone, 2);
        Assert.True(EquipmentNews.HasAny());
        Pay(ItemIDType.PhantasmStone, -2);
        Pay(ItemIDType.Grindstone, 9);
        Assert.False(EquipmentNews.HasAny());
        Pay(ItemIDType.Grindstone, 1);
        Assert.True(EquipmentNews.HasAny());
    }

    void Pay(ItemIDType currency, int delta) =>
        Assert.True(
            _game.Driver.Ask(_ =>
                _game.Driver.Find<UserCurrencyManager>().Currencies.Change(currency, delta, "cheat", key: null)
            )
        );
}
