/*
 * Writes a whole number in Roman numerals by taking the largest step that still fits off the rest,
 * until nothing is left.
 */
using System.Globalization;

static class RomanNumeral
{
    /// <summary>
    /// Must stay sorted from high to low, subtractive pairs included: 1994 loses 1000, 900, 90 and
    /// 4, giving MCMXCIV.
    /// </summary>
    static readonly IReadOnlyList<(int Value, string Numeral)> _steps =
    [
        (1000, "M"),
        (900, "CM"),
        (500, "D"),
        (400, "CD"),
        (100, "C"),
        (90, "XC"),
        (50, "L"),
        (40, "XL"),
        (10, "X"),
        (9, "IX"),
        (5, "V"),
        (4, "IV"),
        (1, "I"),
    ];

    /// <summary>Empty below 1. A number that would be too long to read is written in digits.</summary>
    public static string Of(int number)
    {
        if (number > 3999)
            return number.ToString(CultureInfo.InvariantCulture);
        string text = "";
        int left = number;
        foreach ((int value, string numeral) in _steps)
            for (; left >= value; left -= value)
                text += numeral;
        return text;
    }
}
