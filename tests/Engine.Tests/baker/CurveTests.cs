/*
 * Gives malformed curve texts to the constructor, which must refuse them with a FormatException.
 */
using Xunit;

public sealed class CurveTests
{
    [Theory]
    [InlineData("0,5")]
    [InlineData("880 >0,1 440")]
    [InlineData("880 >0.1")]
    [InlineData("880 0.1 440")]
    public void What_is_no_curve_is_refused(string text) => Assert.Throws<FormatException>(() => new Curve(text));
}
