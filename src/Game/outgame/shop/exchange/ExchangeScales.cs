using System.Numerics;
using Engine;
using OutGame.Backend;

/// <summary>A pair of scales with the page's coin on one dish, and what it buys on the other.</summary>
public sealed class ExchangeScales : Component
{
    const float TipSeconds = 0.25f,
        CoinDegrees = 4.5f,
        GoodsDegrees = -6;

    public required Box beam,
        left,
        right;
    public required Image give,
        get;

    Spot _leftRest,
        _rightRest;
    float _degrees = CoinDegrees;

    public void Show(ItemIDType? coin, ItemIDType? goods)
    {
        Lay(give, coin);
        Lay(get, goods);
        Tip(CoinDegrees);
    }

    /// <summary>Lays chosen goods on the scales, which tip towards them.</summary>
    public void Weigh(ItemIDType? goods)
    {
        Lay(get, goods);
        Tip(GoodsDegrees);
    }

    /// <summary>After the choice the scales tip back to the coin.</summary>
    public void Rest() => Tip(CoinDegrees);

    protected override void Created()
    {
        _leftRest = left.at;
        _rightRest = right.at;
        Turn(_degrees);
    }

    /// <summary>A dish stays empty until the server has told what is traded.</summary>
    static void Lay(Image dish, ItemIDType? thing)
    {
        dish.picture = ExchangeGoods.PictureOf(thing);
        dish.Object.IsOn = dish.picture is not null;
    }

    void Tip(float degrees)
    {
        Game.Tweens.Kill(this);
        if (_degrees == degrees)
            return;
        if (IsActive)
            Game.Tweens.ValueTo(this, () => _degrees, Turn, degrees, TipSeconds).With(Ease.OutBack).InRealTime();
        else
            Turn(degrees);
    }

    /// <param name="degrees">How far the beam turns. Above 0 the coin is heavier. The dishes hang straight.</param>
    void Turn(float degrees)
    {
        _degrees = degrees;
        beam.Object.LocalAngle = degrees;
        float low = _rightRest.Offset.X * MathF.Sin(degrees * MathF.PI / 180);
        left.at = new(_leftRest.Anchor, _leftRest.Offset - new Vector2(0, low));
        right.at = new(_rightRest.Anchor, _rightRest.Offset + new Vector2(0, low));
    }
}
