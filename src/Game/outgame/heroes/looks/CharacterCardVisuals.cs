using Engine;

/// <summary>A hero's card tells his grade by its frame and its stars.</summary>
public static class CharacterCardVisuals
{
    public static Color GetStarGradeColor(int grade)
    {
        List<Color> stars = Game.Of<Content>()
            .Get<CharacterCardFrameSpriteSet>(CharacterCardFrameSpriteSet.ResourceName)
            .stars;
        return grade >= 1 && grade <= stars.Count ? stars[grade - 1] : Color.White;
    }

    public static CardFrame GetFrameSpriteForGrade(int grade, CharacterCardFrameSpriteSet set) =>
        grade switch
        {
            3 => set.epicFrame,
            4 => set.legendFrame,
            5 => set.mythFrame,
            _ => set.normalFrame,
        };

    /// <summary>Each keeps its own opacity.</summary>
    public static void ApplyStarVisuals(SceneObject row, int grade)
    {
        for (int i = 0; i < row.Children.Count; i++)
        {
            row.Children[i].IsOn = i < grade;
            Image star = row.Children[i].Need<Image>();
            star.tint = GetStarGradeColor(grade).WithAlpha(star.tint.A);
        }
    }
}

/// <summary>What lies behind a hero's head, and the ledge before it.</summary>
public sealed class CardFrame
{
    public required Picture frame,
        front;
}

/// <summary>By grade.</summary>
[Folder("screens/heroes/frames")]
public sealed class CharacterCardFrameSpriteSet : ContentRecord
{
    public const string ResourceName = "card-frames";

    public required CardFrame normalFrame,
        epicFrame,
        legendFrame,
        mythFrame;

    /// <summary>Of who isn't won yet, and of who could be.</summary>
    public required CardFrame shadow,
        ready;

    /// <summary>From one star to five.</summary>
    public required List<Color> stars;
}
