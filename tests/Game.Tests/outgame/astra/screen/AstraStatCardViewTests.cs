/*
 * Opens the popup with a high attack level and collects the parts that overlap in each language,
 * so that one run names them all.
 */
using Engine;
using Xunit;

public sealed class AstraStatCardViewTests
{
    [Fact]
    public void In_each_language_a_level_of_three_digits_stands_beside_its_stat()
    {
        using GameDriver driver = GameDriver.Start("ground");
        // Set before the popup opens. One below the maximum has three digits and can still be
        // raised.
        driver.Find<SaveLoadDataManager>().Server.astraAttackLevel = AstraManager.MaxStatLevel - 1;
        SceneObject plant = driver.OpenPopup<AstraPopupUI>().Object;
        var mistakes = new List<string>();
        foreach (string language in Game.Of<Texts>().Languages)
        {
            Game.Of<Texts>().Language = language;
            driver.Run(0.1f);
            mistakes.AddRange(
                SeenParts
                    .FindOverlaps(SeenParts.Below(plant.GetInParents<Canvas>().Object))
                    .Select(one => $"{language}: {one}")
            );
        }
        Assert.Empty(mistakes);
    }
}
