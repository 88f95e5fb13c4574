using Engine;

/// <summary>A stone in the light of its rarity. It floats softly, and can turn into another one.</summary>
public sealed class LargeStone : Component
{
    const float FloatHeight = 8,
        FloatSeconds = 2,
        FlashSeconds = 0.4f;

    /// <summary>The part of a turn after which only the stone's edge is seen for the last time.</summary>
    const float SecondEdge = 0.75f;

    public required Box stone;
    public required Image picture;
    public required Image[] lights;

    /// <summary>By rarity, from common on, as are the colours of their light.</summary>
    public required Picture[] stones;
    public required Color[] colors;

    /// <summary>Some places show the stone in the frame of its rarity.</summary>
    public Image? frame;
    public Picture[] frames = [];
    public bool floats;

    public void Show(ItemRarity rarity)
    {
        Rest();
        Game.Tweens.Kill(picture);
        picture.flash = 0;
        Wear(rarity);
    }

    /// <summary>The stone turns once around itself, and comes back as another one.</summary>
    public void Turn(ItemRarity from, ItemRarity to, float seconds)
    {
        Show(from);
        bool isOther = false;
        Game.Tweens.Run(stone, seconds, turned =>
            {
                if (!isOther && turned >= SecondEdge)
                {
                    isOther = true;
                    Wear(to);
                    Game.Tweens.Run(picture, FlashSeconds, part => picture.flash = 1 - part);
                }
                stone.Object.LocalScale = new(MathF.Cos(turned * MathF.Tau), 1);
            })
            .With(Ease.InOutQuad)
            .OnCompleted(Rest);
    }

    protected override void Update()
    {
        if (floats)
            stone.Shift = new(
                0,
                FloatHeight * MathF.Sin((float)(Clock.RealTime % FloatSeconds) * MathF.Tau / FloatSeconds)
            );
    }

    protected override void Disabled() => Rest();

    void Wear(ItemRarity rarity)
    {
        int place = (int)rarity;
        picture.picture = stones[place];
        if (frame is not null)
            frame.picture = frames[place];
        foreach (Image light in lights)
            light.tint = colors[place].WithAlpha(light.tint.A);
    }

    void Rest()
    {
        Game.Tweens.Kill(stone);
        stone.Object.LocalScale = new(1);
    }
}
