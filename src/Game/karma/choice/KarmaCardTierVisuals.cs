/*
 * Turns a grade into a frame picture and a light colour, and puts both on the images of one card.
 * KarmaChoiceUIController calls Apply for each card it lays, except the skip card. No state is
 * kept: colours come from the content record, pictures from the caller.
 */
using Engine;

/// <summary>How a card shows its grade: by the shape of its frame, and by the colour of its light.</summary>
public static class KarmaCardTierVisuals
{
    public const float GlowMaxAlpha = 0.5f;

    public static Color GetAccentColor(int grade)
    {
        KarmaCardColors colors = Game.Of<Content>().Get<KarmaCardColors>(KarmaCardColors.ResourceName);
        // Grades other than 2 and 3 fall to the first tier, so a card titled IV is lit like grade
        // 1.
        return grade switch
        {
            3 => colors.tier3,
            2 => colors.tier2,
            _ => colors.tier1,
        };
    }

    public static Picture GetBackgroundSprite(int grade, Picture tier1, Picture tier2, Picture tier3) =>
        grade switch
        {
            3 => tier3,
            2 => tier2,
            _ => tier1,
        };

    public static void Apply(
        Image bgImage,
        Image glowImage,
        Image lineImage,
        Image swordLeftImage,
        Image swordRightImage,
        int grade,
        Picture tier1CardBackground,
        Picture tier2CardBackground,
        Picture tier3CardBackground
    )
    {
        bgImage.picture = GetBackgroundSprite(grade, tier1CardBackground, tier2CardBackground, tier3CardBackground);
        Color accent = GetAccentColor(grade);
        // Only a starting alpha: UpdateCards sets it anew by distance from the front and keeps the
        // colour.
        ApplyImageRgb(glowImage, accent, GlowMaxAlpha);
        ApplyImageRgb(lineImage, accent);
        ApplyImageRgb(swordLeftImage, accent);
        ApplyImageRgb(swordRightImage, accent);
    }

    public static void ApplyImageRgb(Image image, Color rgb, float alpha = 1) => image.tint = rgb.WithAlpha(alpha);
}
