using Engine;

/// <summary>A hero in the list: his head over a ledge, or only his shadow until he is won.</summary>
public sealed class CharacterSelectSlot : Component
{
    public required Button selectButton;
    public required Image portraitImage,
        shadow,
        frameImage,
        front;
    public required Box cursor,
        pin,
        heroTier,
        fragments,
        level;

    /// <summary>A tick on the hero whom the player leads now.</summary>
    public required Box current;
    public required Text breakthroughText,
        fragmentText;
    public required CharacterCardFrameSpriteSet frames;
    public Color activeSlotColor = Color.White,
        inactiveSlotColor = new(0.3f, 0.3f, 0.3f);

    public PlayerType playerType { get; private set; }

    public void Begin(PlayerType hero, Action<PlayerType> chosen)
    {
        playerType = hero;
        Object.Name = $"Card({hero})";
        selectButton.Clicked += () => chosen(hero);
    }

    /// <param name="price">How many fragments win the hero.</param>
    /// <param name="canGrow">He can be won, or raised.</param>
    public void Show(PlayerData hero, int skin, bool isWon, int breakthrough, int owned, int price, bool canGrow)
    {
        portraitImage.picture = hero.GetSkinIcon(skin);
        shadow.picture = hero.GetFigure(0);
        portraitImage.Object.IsOn = heroTier.Object.IsOn = level.Object.IsOn = isWon;
        shadow.Object.IsOn = fragments.Object.IsOn = !isWon;
        CardFrame frame =
            isWon ? CharacterCardVisuals.GetFrameSpriteForGrade(hero.starGrade, frames)
            : canGrow ? frames.ready
            : frames.shadow;
        frameImage.picture = frame.frame;
        front.picture = frame.front;
        CharacterCardVisuals.ApplyStarVisuals(heroTier.Object, hero.starGrade);
        breakthroughText.Value = $"{breakthrough}";
        // Written out, thousands of fragments would run over the neighbours.
        fragmentText.Value = string.Create(
            Texts.Writing,
            $"{AnimatedCurrencyDisplay.FormatCompactNumber(owned)}/{price:N0}"
        );
        pin.Object.IsOn = canGrow;
    }

    public void SetSelected(bool isSelected) => cursor.Object.IsOn = isSelected;

    public void SetCurrent(bool isCurrent) => current.Object.IsOn = isCurrent;

    /// <summary>Off for heroes who can't be chosen as a friend.</summary>
    public void SetAvailable(bool isAvailable)
    {
        portraitImage.tint = isAvailable ? activeSlotColor : inactiveSlotColor;
        selectButton.isPressable = isAvailable;
    }
}
