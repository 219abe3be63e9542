namespace Varnolo.Ui.Navigation;

internal static class ViewExtensions
{
    extension(View view)
    {
        /// <summary>Ends a running transition immediately.</summary>
        public void Interupt() => view.SkipTransition();
    }
}
