namespace Varnolo.Ui.Popups;

internal static class RateUsPopupExtensions
{
    extension(RateUsPopup)
    {
        /// <summary>The index of the fifth star.</summary>
        public static int MaxRatingIndex => 4;

        /// <summary>Stands for no star.</summary>
        public static int InvalidRatingIndex => -1;
    }
}
