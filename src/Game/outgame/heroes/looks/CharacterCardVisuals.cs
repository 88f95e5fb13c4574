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

    /// <summary>Shows as many stars as the grade says, in its colour. Each star keeps its own opacity.</summary>
    public static void ApplyStarVisuals(SceneObject row, int grade)
    {
        Color color = GetStarGradeColor(grade);
        for (int i = 0; i < row.Children.Count; i++)
        {
            row.Children[i].IsOn = i < grade;
            Image star = row.Children[i].Need<Image>();
            star.tint = color.WithAlpha(star.tint.A);
        }
    }
}
