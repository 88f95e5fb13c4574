using Xunit;

public sealed class BlessInfoPopupTests
{
    [Theory]
    [InlineData(0, true, new[] { 0.1f, 0.07f, 0.125f }, new object[] { 10, 7, 12.5f })]
    [InlineData(1, false, new[] { 0.5f, 1, 1.25f, 1.75f }, new object[] { 1.5f, 2, 2.2f, 2.8f })]
    public void Values_have_no_more_places_than_they_need(
        float baseValue,
        bool isPercentage,
        float[] grades,
        object[] shown
    ) =>
        Assert.Equal(
            shown,
            BlessInfoPopup.FormatValuesForUI(
                new()
                {
                    baseValue = baseValue,
                    displayAsPercentage = isPercentage,
                    valuesByGrade = grades,
                }
            )
        );
}
