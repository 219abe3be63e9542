namespace Varnolo.Ui.Widgets;

internal static class DiscoverableExtensions
{
    extension(Discoverable discoverable)
    {
        /// <summary>Whether the provider has something new. It needn't belong to this component.</summary>
        public bool ContainsUndiscovered(Discoverable.UndiscoveredProvider provider) => provider.HasUndiscovered();
    }
}
