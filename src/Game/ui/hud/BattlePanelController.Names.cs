using Engine;

/// <summary>The names by which other subjects call the boards.</summary>
public partial class BattlePanelController
{
    public Box MobileBingoBoard_4X4_P1 => mobileBingoBoard_4X4_P1;
    public Box MobileBingoBoard_3X3_P1 => mobileBingoBoard_3X3_P1;
    public BingoBoardView MobileBingoBoardView_4X4_P1 => mobileBingoBoardView_4X4_P1;
    public BingoBoardView MobileBingoBoardView_3X3_P1 => mobileBingoBoardView_3X3_P1;
}
